// Before a traffic light of the city: it changes as the player's car comes in, or the opponent's. So a lesson can ask for a
// decision, whenever the driver arrives.
#pragma once

#include "city/road_graph.h"
#include "engine/physics/collider.h"

class LightChange : public Component
{
    COMPONENT(LightChange)

public:
    // Yellow: where it is green. Green: as long as the car is in here; it takes six seconds, for the others have to leave.
    city::Signal to = city::Signal::Yellow;

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void Change(const Collider& other);
};

// On a level that is not about lights: the next one turns green as the player's car comes, or the opponent's, and again for a
// car that still stands there a while later. Or only for a car that has waited.
class GreenWave : public Component
{
    COMPONENT(GreenWave)

public:
    float after = 0; // seconds that the player's car stands first

private:
    void OnFixedStep() override;
    struct Turn
    {
        int lane = city::None; // that has been seen to
        double at = 0;         // seconds
    };
    static void LetThrough(const city::LanePlace& place, Turn& turn);

    Turn player, opponent;
    float stands = 0; // seconds
};
