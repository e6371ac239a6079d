// Movements that begin when the player's car comes: their animators are switched off in the scene until then.
#pragma once

#include "engine/animation/animator.h"
#include "engine/physics/collider.h"

class AnimatorStarter : public Component
{
    COMPONENT(AnimatorStarter)

protected:
    using Animators = std::vector<Ref<Animator>>;
    void OnTriggerEnter(Collider& other) override;

private:
    virtual const Animators& All() const = 0;
};

class Train_Trigger : public AnimatorStarter
{
    COMPONENT(Train_Trigger)

public:
    Animators allTrainAnimators;

private:
    const Animators& All() const override { return allTrainAnimators; }
};

class FallingRocks_Trigger : public AnimatorStarter
{
    COMPONENT(FallingRocks_Trigger)

public:
    Animators allFallingRocksAnimators;

private:
    const Animators& All() const override { return allFallingRocksAnimators; }
};

class OpenBridge_Trigger : public AnimatorStarter
{
    COMPONENT(OpenBridge_Trigger)

public:
    Animators allBridgeAnimators; // none: the one bridge of the city that opens

private:
    void OnStart() override;
    void OnDestroy() override;
    const Animators& All() const override { return allBridgeAnimators; }
};

class Flaggers_Trigger : public AnimatorStarter
{
    COMPONENT(Flaggers_Trigger)

public:
    Animators allFlaggerAnimators;

private:
    const Animators& All() const override { return allFlaggerAnimators; }
};

// A bus pulls out of its stop, once, and shows its tail lights for a while.
class BusStopTrigger : public AnimatorStarter
{
    COMPONENT(BusStopTrigger)

public:
    Ref<Animator> stop1, stop2; // the bus, say, and who runs after it; may be none
    Ref<Object> tailLights;     // may be none
    Ref<Object> colliderBus;    // what is solid from then on; may be none

    void DisableTailLights();

private:
    void OnCreate() override { stops = {stop1, stop2}; }
    void OnTriggerEnter(Collider& other) override;
    const Animators& All() const override { return stops; }

    Animators stops;
};
