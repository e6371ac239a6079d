// One number for all that runs: which objects are active, where they stand, how fast they move, what the fields of their
// components hold, and what is saved. Two games with the same seed and the same input have the same in every frame.
#pragma once

#include <cstdint>

namespace engine
{

uint64_t StateHash();

}
