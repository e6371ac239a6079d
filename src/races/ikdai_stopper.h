// The eyes of the opponent in a race: a zone below the car that finds the signs on its way, and the cars ahead.
#pragma once

#include "races/opponent_driver.h"
#include "races/race_signs.h"

class IKDAI_Stopper : public Component
{
    COMPONENT(IKDAI_Stopper)

public:
    Ref<OpponentDriver> myTriggerCar;
    Ref<MultiplayerAICarFollowSigns> stopZone;            // the last one
    Ref<MultiplayerAICarFollowSpeedLimit> speedLimitZone; // the same

    void StopAICar();
    void StartAICar(); // unless something else still holds it

private:
    void OnCreate() override;
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Finish();
};
