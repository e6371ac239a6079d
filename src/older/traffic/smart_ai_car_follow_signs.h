// A red light or a stop sign for cars of a scene: its object is switched on while they have to stop there.
#pragma once

#include "traffic/cars/smart_ai_car.h"

class SmartAICarFollowSigns : public Component
{
    COMPONENT(SmartAICarFollowSigns)

public:
    Ref<SmartAICar> myTriggerCar; // the last one that came

    void StopAICar();
    void StartAICar();                       // all that it has stopped
    bool isCarEnteringFromRightSide() const; // along the zone's right axis

private:
    void OnTriggerEnter(Collider& other) override;
    void OnDisable() override { StartAICar(); }

    std::vector<Ref<SmartAICar>> stopped;
};
