// Things beside the road that move when the player's car comes. None of them judges it.
#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

// A rock that hangs until then: its body is kinematic.
class RockFall : public Component
{
    COMPONENT(RockFall)

public:
    void Release(const Object& comer); // only for the player's car
};

// On a child of the rock: the zone that lets it fall.
class RockFallTrigger : public Component
{
    COMPONENT(RockFallTrigger)

private:
    void OnTriggerEnter(Collider& other) override;
};

// A gate that swings; its animator has the states "close" and "openright", and "closeleft" and "openleft".
class Gateentry : public Component
{
    COMPONENT(Gateentry)

public:
    bool atStartOpen = false;
    bool isRight = true; // where it swings to

    void toggleGate(); // into the other state than that of the start, and no way back

private:
    void OnStart() override { Play(atStartOpen); }
    void Play(bool open);
};

class ToggleGates : public Component
{
    COMPONENT(ToggleGates)

public:
    std::vector<Ref<Gateentry>> gates;

private:
    void OnTriggerEnter(Collider& other) override;
};

// A barrier that opens by itself, and closes behind the car; or once and for all.
class GatePassScript : public Component
{
    COMPONENT(GatePassScript)

public:
    Ref<Animator> exitpass; // of the barrier
    bool autoOpen = true;
    bool isEntryStopper = false; // else it is the one at the exit

private:
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
};

// A hook that takes along what is tagged "Tow_car", once it touches it.
class Tow_Trigger : public Component
{
    COMPONENT(Tow_Trigger)

private:
    void OnTriggerEnter(Collider& other) override;
    void OnFixedStep() override;

    Ref<RigidBody> towed;
    Vector3 bar, last; // where it holds that one, in its space; where the hook was in the last step
};

// A key to find, which the player then has for good.
class Key : public Component
{
    COMPONENT(Key)

public:
    int myNumber = 0;
    float speed = 10; // degrees per second

private:
    void OnStart() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;
    std::string Name() const { return "key" + std::to_string(myNumber); }
};
