// Stands on the two zones of a SmartAICar. The large one wakes the car when others come; the one before it, the front
// detector, stops it behind the player's car. Standing in front of an emergency vehicle costs the player coins.
#pragma once

#include "core/update/core_mono_beh.h"
#include "framework/localisation/localisable.h"
#include "traffic/cars/smart_ai_car.h"
#include "vehicle/driving/vehicle_control.h"

class AIBehaviour : public CoreMonoBeh
{
    COMPONENT(AIBehaviour)

public:
    bool isFrontDetector = false;
    bool isEmergencyVehicle = false;
    LocalisableText reason = LocalisableText::CreateLocalised("Rules.Emergency");

    void StopCar(); // until it is woken
    // For standing in the way of a blue light.
    static void FinePlayer(const LocalisableText& reason);

private:
    void CoreInitSetup() override { UM_SETTINGS_UPDATE = {150, true, true}; }
    void CoreStart() override;
    void CoreUpdate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void WakeUp();

    Ref<SmartAICar> myCar;
};
