// Directs the traffic of a crossing in place of its lights, which are out. He turns as they would change, so that all who heed them heed
// him: who sees his chest or his back has to stop, who sees his side may go, and an arm up says that he is about to turn.
//
// A child of a situation that stands at a stop line before the crossing; he finds its middle by himself. Without a city he stays, and
// plays the phases of the light beside him.
#pragma once

#include "city/traffic_light.h"
#include "engine/animation/animator.h"

class Policeman : public Component
{
    COMPONENT(Policeman)

public:
    Ref<city::TSTrafficLight> light; // without lamps: what he shows to those who come to the line
    Ref<Animator> figure;            // raises its arm while "Warn" is set
    Ref<Object> line; // a zone that is there while they have to stop, from the first time on that he has stopped them

    void Stop();  // them, now; he gives them three seconds
    void LetGo(); // as soon as the others have stopped

private:
    void OnCreate() override;
    void OnFrame() override;
    bool AreOthersGoing() const;
    void Change(bool forOthers, city::Signal to);

    bool hasStopped = false;
    float turned = 0; // degrees: 90 shows them his side
};
