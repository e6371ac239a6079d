// Finding and changing objects by their place in the tree.
#pragma once

#include "engine/core/object.h"

#include <string_view>

namespace framework::GameObjectHelper
{

// The object itself or what stands below it, depth first. Objects that are switched off hide what is below
// them.
Object* GetChildNamedGameObject(Object& object, std::string_view name, bool includeInactive = false);
template <class T>
T* GetChildComponentOnNamedGameObject(Object& object, std::string_view name, bool includeInactive = false)
{
    for (T* component : object.GetAllInChildren<T>(includeInactive))
        if (component->Owner().name == name) return component;
    return nullptr;
}
// The object itself or the nearest above it.
Object* GetParentNamedGameObject(Object& object, std::string_view name);

void SetLayerRecursive(Object& object, int layer);
void SetLayerRecursive(Object& object, std::string_view layerName);
void DestroyChildren(Object& object);
// Out of the way until it is destroyed: nothing touches it any more, and it lies below the ground.
void DisableGameObjectForRemoval(Object& object);

}
