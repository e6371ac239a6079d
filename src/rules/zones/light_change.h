// Before a traffic light of the city: it changes as the player's car comes in, or the opponent's. So a lesson can ask for a
// decision, whenever the driver arrives.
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

// On a level that is not about lights: the next one turns green as the player's car comes, or the opponent's, and again for a
// car that still stands there a while later.
class GreenWave : public Component
{
    COMPONENT(GreenWave)

private:
    void OnFixedStep() override;
    struct Turn
    {
        int lane = city::None; // that has been seen to
        double at = 0;         // seconds
    };
    static void LetThrough(const city::LanePlace& place, Turn& turn);

    Turn player, opponent;
};
