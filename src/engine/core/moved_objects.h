// The objects in scenes that have moved since this list was last emptied. Physics mirrors those into a world of its own, and
// need not look at what rests. An object comes onto it again once its WorldMatrix was asked for.
#pragma once

#include <vector>

namespace engine
{

class Object;

std::vector<Object*>& MovedObjects();

}
