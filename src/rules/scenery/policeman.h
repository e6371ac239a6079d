// Directs the traffic of a crossing in place of its lights, which are out. A policeman turns as they would change, so that cars
// heed both alike: chest and back mean stop, a side means go, and a raised arm says that the next turn comes.
//
// A child of a situation that stands at a stop line before the crossing; it finds the middle by itself. Without a city it
// stays, and plays the phases of the light beside it.
#pragma once

#include "city/traffic_light.h"
#include "engine/animation/animator.h"

class Policeman : public Component
{
    COMPONENT(Policeman)

public:
    Ref<city::TSTrafficLight> light; // without lamps: what the policeman shows to cars that come to the line
    Ref<Animator> figure;            // raises its arm while "Warn" is set
    Ref<Object> line; // a zone that is there while they have to stop, from the first time on that they were stopped

    void Stop();  // them, now; they have three seconds
    void LetGo(); // as soon as the others have stopped

private:
    void OnCreate() override;
    void OnFrame() override;
    bool AreOthersGoing() const;
    void Change(bool forOthers, city::Signal to);

    bool hasStopped = false;
    float turned = 0; // degrees: 90 shows them a side
};
