// Before a traffic light of the city: it changes as the player's car comes in, or his opponent's. So a lesson can ask for a decision, whenever the
// driver arrives.
#pragma once

#include "city/road_graph.h"
#include "engine/physics/collider.h"

class LightChange : public Component
{
    COMPONENT(LightChange)

public:
    city::Signal to = city::Signal::Yellow; // Yellow: where it is green; Green: begins anew

private:
    void OnTriggerEnter(Collider& other) override;
};

// On a level that is not about lights: the next one turns green as the player's car comes, or his opponent's, once on each street.
class GreenWave : public Component
{
    COMPONENT(GreenWave)

private:
    void OnFixedStep() override;
    static void LetThrough(const Object& car, int& lane);

    int lane = city::None, opponentsLane = city::None; // that have been seen to
};
