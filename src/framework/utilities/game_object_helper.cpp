#include "framework/utilities/game_object_helper.h"

#include "engine/core/layers.h"
#include "engine/core/log.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

namespace framework::GameObjectHelper
{

engine::Object* GetChildNamedGameObject(engine::Object& object, std::string_view name, bool includeInactive)
{
    if (!includeInactive && !object.IsSwitchedOn()) return nullptr;
    if (object.name == name) return &object;
    for (engine::Object* child : object.Children())
        if (engine::Object* found = GetChildNamedGameObject(*child, name, includeInactive)) return found;
    return nullptr;
}

engine::Object* GetParentNamedGameObject(engine::Object& object, std::string_view name)
{
    for (engine::Object* at = &object; at; at = at->Parent())
        if (at->name == name) return at;
    return nullptr;
}

void SetLayerRecursive(engine::Object& object, int layer)
{
    object.layer = layer;
    for (engine::Object* child : object.Children()) SetLayerRecursive(*child, layer);
}

void SetLayerRecursive(engine::Object& object, std::string_view layerName)
{
    const int layer = engine::layers::Index(layerName);
    if (layer < 0) return engine::log::Error("{}: there is no layer \"{}\"", object.Path(), layerName);
    SetLayerRecursive(object, layer);
}

void DestroyChildren(engine::Object& object)
{
    for (engine::Object* child : object.Children()) engine::Destroy(child);
}

void SwapImmediately(engine::Object* from, engine::Object* to)
{
    if (from) from->SetActive(false);
    if (to) to->SetActive(true);
}

void DisableGameObjectForRemoval(engine::Object& object)
{
    if (auto* collider = object.Get<engine::Collider>()) collider->SetEnabled(false);
    if (auto* body = object.Get<engine::RigidBody>()) body->SetKinematic(true);
    object.SetPosition({0, -20, 0});
}

}
