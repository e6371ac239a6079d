// Reads all that authors have written, without playing it, and names what is wrong: ./play --check
#pragma once

#include <string>
#include <vector>

std::vector<std::string> FindMistakes();
