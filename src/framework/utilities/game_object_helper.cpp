#include "framework/utilities/game_object_helper.h"

#include "engine/core/layers.h"
#include "engine/core/log.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

namespace framework::GameObjectHelper
{

Object* GetChildNamedGameObject(Object& object, std::string_view name, bool includeInactive)
{
    if (!includeInactive && !object.IsSwitchedOn()) return nullptr;
    if (object.name == name) return &object;
    for (Object* child : object.Children())
        if (Object* found = GetChildNamedGameObject(*child, name, includeInactive)) return found;
    return nullptr;
}

Object* GetParentNamedGameObject(Object& object, std::string_view name)
{
    for (Object* at = &object; at; at = at->Parent())
        if (at->name == name) return at;
    return nullptr;
}

void SetLayerRecursive(Object& object, int layer)
{
    object.layer = layer;
    for (Object* child : object.Children()) SetLayerRecursive(*child, layer);
}

void SetLayerRecursive(Object& object, std::string_view layerName)
{
    const int layer = layers::Index(layerName);
    if (layer < 0) return log::Error("{}: there is no layer \"{}\"", object.Path(), layerName);
    SetLayerRecursive(object, layer);
}

void DestroyChildren(Object& object)
{
    for (Object* child : object.Children()) Destroy(child);
}

void DisableGameObjectForRemoval(Object& object)
{
    if (auto* collider = object.Get<Collider>()) collider->SetEnabled(false);
    if (auto* body = object.Get<RigidBody>()) body->SetKinematic(true);
    object.SetPosition({0, -20, 0});
}

}
