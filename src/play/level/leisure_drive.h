// A road to drive on as one likes: nothing is judged, won or lost.
#pragma once

#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

class LeisureDrive : public LevelController
{
    COMPONENT(LeisureDrive)

public:
    Ref<Object> start; // where the car that the player has chosen is put, as "Player"; none: myCar stands in the scene

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void LoseTheGame() override {}
    void WinTheGame() override {}
    void Parked(int, const Notice&, bool) override {}
    void CheckParkingSpotType(int) override {}
    void ShowCompass(bool) override {}
    void FollowPause();
};
