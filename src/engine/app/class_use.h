// Which classes can come to life at all.
#pragma once

#include <set>
#include <string>

namespace engine
{

// Those of which authored data has one, or to which the code adds one, and those that they derive from.
std::set<std::string> ClassesInUse();

}
