// What the states of a person's animation tell the car and the game: for the behaviours of an AnimatorController.
#pragma once

#include "engine/animation/animator_controller.h"

// While a person walks to the car: sets "Enter" near its door.
class CharacterEntryTrigger : public StateBehaviour
{
    SCENE_CLASS(CharacterEntryTrigger)

public:
    float _doormaxdist = 0.4f; // metres

private:
    void OnUpdate(Animator& person) override;
};

// After this state the person sits in the car.
class CharacterGettingIn : public StateBehaviour
{
    SCENE_CLASS(CharacterGettingIn)
    void OnExit(Animator& person) override;
};

// As it begins, the door opens from inside.
class CharacterGettingOut : public StateBehaviour
{
    SCENE_CLASS(CharacterGettingOut)

public:
    static inline int count = 0; // of the lesson's group, how many have begun to get out

private:
    void OnEnter(Animator& person) override;
};
