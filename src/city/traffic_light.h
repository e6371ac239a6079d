// A traffic light for the cars from one side: plays its phases one after the other, lights their lamps, and tells which one is
// on. In the city it changes as the road graph says.
//
//     { "template": "Props/TrafficLight", "position": [6, 0.15, 40], "set": { "TSTrafficLight.begins": 19 } }
#pragma once

#include "city/road_graph.h"
#include "engine/core/component.h"
#include "engine/core/object.h"

namespace city
{

enum class LightType { Green, Red, Yellow, NoLights };

struct LightPhase
{
    LightType type = LightType::NoLights;
    float seconds = 0;       // 0: until another one is played
    bool withYellow = false; // red that is about to turn green
};

class TSTrafficLight : public engine::Component
{
    COMPONENT(TSTrafficLight)

public:
    // In the order of Signal.
    std::vector<LightPhase> phases{
        {LightType::Red, 20}, {LightType::Red, 1, true}, {LightType::Green, 14}, {LightType::Yellow, 3}};
    // Seconds of them that are over at its start. Streets that cross take turns when theirs lie half a round apart, which is 19.
    float begins = 0;
    engine::Ref<engine::Object> red, yellow, green; // lamps; people have no yellow one
    int junction = None, signal = None;             // in the city: whose light it is

    const LightPhase& Now() const;
    void Play(int phase); // by its number; dark where there is none

private:
    void OnEnable() override;
    engine::Routine PlayOn(double since);
    void Turn(int phase);

    int current = 0;
};

}
