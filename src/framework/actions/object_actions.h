// Actions that work on scene objects.
#pragma once

#include "framework/actions/game_action.h"
#include "framework/components/game_object_to_game_object_animation.h"

#include <string>

namespace engine
{
class Button;
}

namespace framework
{

class GameActionTarget : public GameAction
{
    SCENE_CLASS(GameActionTarget)

public:
    GameActionHelper::TargetType TargetType = GameActionHelper::TargetType::ThisGameObject;
    Ref<Object> Target; // the specified one

protected:
    Object* FindTarget() const; // logs that there is none
};

class GameActionEnableGameObject : public GameActionTarget
{
    SCENE_CLASS(GameActionEnableGameObject)
    void Execute() override;
};

class GameActionDisableGameObject : public GameActionTarget
{
    SCENE_CLASS(GameActionDisableGameObject)
    void Execute() override;
};

class GameActionDestroyGameObject : public GameActionTarget
{
    SCENE_CLASS(GameActionDestroyGameObject)
    void Execute() override;
};

// What moves the target's rigid body from now on.
class GameActionPhysics2DRigidbodyType : public GameActionTarget
{
    SCENE_CLASS(GameActionPhysics2DRigidbodyType)

public:
    enum class BodyTypeOptions {
        Dynamic,   // physics
        Kinematic, // the game
        Static     // nothing: it stays where it is
    } BodyType = BodyTypeOptions::Dynamic;

private:
    void Execute() override;
};

// Copies a template to the place of an object, without a parent.
class GameActionInstantiatePrefab : public GameAction
{
    SCENE_CLASS(GameActionInstantiatePrefab)

public:
    Ref<Object> Prefab;
    GameActionHelper::TargetType LocationTargetType = GameActionHelper::TargetType::ThisGameObject;
    Ref<Object> Location;

private:
    void Execute() override;
};

// Hides one object and shows another.
class GameActionSwapGameObjects : public GameAction
{
    SCENE_CLASS(GameActionSwapGameObjects)

public:
    GameActionHelper::TargetType SwitchFromTargetType = GameActionHelper::TargetType::ThisGameObject;
    Ref<Object> SwitchFrom, SwitchTo;
    framework::GameObjectToGameObjectAnimation GameObjectToGameObjectAnimation;

private:
    void Execute() override;
};

class GameActionSetButtonInteractableState : public GameAction
{
    SCENE_CLASS(GameActionSetButtonInteractableState)

public:
    GameActionHelper::TargetType TargetType = GameActionHelper::TargetType::ThisGameObject;
    Ref<Button> Target;
    bool Interactable = false;
    bool AnimateChanges = false; // not offered: logged when asked for

private:
    void Execute() override;
};

// Names what a pool of objects would bring, which this game doesn't keep: templates are copied fast enough.
class GameActionAddPooledItem : public GameAction
{
    SCENE_CLASS(GameActionAddPooledItem)

public:
    std::string PoolName;
    GameActionHelper::TargetType LocationTargetType = GameActionHelper::TargetType::ThisGameObject;
    Ref<Object> Location;

private:
    void Execute() override {}
};

}
