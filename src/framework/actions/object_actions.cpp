#include "framework/actions/object_actions.h"

#include "engine/physics/rigid_body.h"
#include "engine/ui/button.h"

namespace framework
{

SCENE_FIELDS(GameActionEnableGameObject)
SCENE_FIELDS(GameActionDisableGameObject)
SCENE_FIELDS(GameActionDestroyGameObject)
SCENE_FIELDS(GameActionTarget, TargetType, Target)
SCENE_FIELDS(GameActionPhysics2DRigidbodyType, BodyType)
SCENE_FIELDS(GameActionInstantiatePrefab, Prefab, LocationTargetType, Location)
SCENE_FIELDS(GameActionSwapGameObjects, SwitchFromTargetType, SwitchFrom, SwitchTo, GameObjectToGameObjectAnimation)
SCENE_FIELDS(GameActionSetButtonInteractableState, TargetType, Target, Interactable, AnimateChanges)
SCENE_FIELDS(GameActionAddPooledItem, PoolName, LocationTargetType, Location)

Object* GameActionTarget::FindTarget() const
{
    Object* target = GameActionHelper::ResolveTarget(TargetType, *this, Target);
    if (!target) Warn("No Target is specified");
    return target;
}

void GameActionEnableGameObject::Execute()
{
    if (Object* target = FindTarget()) target->SetActive(true);
}

void GameActionDisableGameObject::Execute()
{
    if (Object* target = FindTarget()) target->SetActive(false);
}

// A target that has gone already is as good.
void GameActionDestroyGameObject::Execute()
{
    if (Object* target = GameActionHelper::ResolveTarget(TargetType, *this, Target)) Destroy(target);
}

void GameActionPhysics2DRigidbodyType::Execute()
{
    Object* target = FindTarget();
    if (!target) return;
    auto* body = target->Get<RigidBody>();
    if (!body) return Warn("No rigidbody found", target);
    body->SetKinematic(BodyType != BodyTypeOptions::Dynamic);
    body->freezePosition = BodyType == BodyTypeOptions::Static;
}

void GameActionInstantiatePrefab::Execute()
{
    const Object* location = GameActionHelper::ResolveTarget(LocationTargetType, *this, Location);
    if (!location) return Warn("No Target Location is specified");
    if (Prefab) Instantiate(*Prefab, location->Position(), location->Rotation());
}

void GameActionSwapGameObjects::Execute()
{
    Object* from = GameActionHelper::ResolveTarget(SwitchFromTargetType, *this, SwitchFrom);
    if (!from) return Warn("No Target is specified");
    GameObjectToGameObjectAnimation.SwapImmediately(from, SwitchTo);
}

void GameActionSetButtonInteractableState::Execute()
{
    auto* button = GameActionHelper::ResolveTargetComponent<Button>(TargetType, *this, Target);
    if (!button) return;
    button->SetInteractable(Interactable);
    if (AnimateChanges) Warn("Changes can't be animated", &button->Owner());
}

}
