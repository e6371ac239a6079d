// What the objects of a test have noted, in order. Every EngineTest begins without.
#pragma once

#include <string>
#include <utility>
#include <vector>

using Notes = std::vector<std::string>;
inline Notes notes;
inline Notes Taken() { return std::exchange(notes, {}); }
