// Dirty lists: the objects whose transform has changed, so that physics and frustum culling need not look at what rests. Each
// of the two has a list of those that have moved since it last emptied it, of the objects that it has asked for. An object
// comes onto them again once its WorldMatrix was asked for.
#pragma once

#include <cstdint>
#include <vector>

namespace engine
{

class Object;

// What mirrors objects.
enum class Mirror : uint8_t { Physics, Culling };

struct MovedObjects
{
    static inline std::vector<Object*> lists[2];
    static std::vector<Object*>& For(Mirror mirror) { return lists[static_cast<int>(mirror)]; }
};

}
