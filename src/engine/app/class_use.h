// Which classes can come to life at all.
#pragma once

#include "engine/core/class_info.h"

#include <set>
#include <string>

namespace engine
{

// Those of which authored data has one, or to which the code adds one, and those that they derive from.
std::set<std::string> ClassesInUse();

// Of one that isn't among them: whether it is a building block for authors, or older scenes have it. settings/older_classes.json
// tells what does the work of those today.
std::string WhyUnused(const ClassInfo& info);

}
