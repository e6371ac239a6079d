// A running level and its display for tests of the rooms below play/: they take down what they are told.
#pragma once

#include "support/engine_test.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

class RunningLevel : public LevelController
{
    COMPONENT(RunningLevel)

public:
    std::string told;

    void LoseTheGame() override { told += "lost "; }
    void WinTheGame() override { told += "won "; }
    void Parked(int number, const Notice&, bool) override { told += "parked " + std::to_string(number) + " "; }
    void CheckParkingSpotType(int) override {}
    void ShowCompass(bool) override {}
};

class WrittenHud : public DrivingHud
{
    COMPONENT(WrittenHud)

public:
    std::string told;
    Mood mood = Mood::Happy; // in which it was said
    Notice hint;             // about the blinkers, which may wait

    void ShowNotificationPanel(Mood mood, const Notice& notice) override
    {
        told += notice.messageEnglish + " ";
        this->mood = mood;
        if (notice.told) notice.told();
    }
    void ShowRewardPenaltyNotification(int, const Notice& reason) override { told += reason.messageEnglish + " "; }
    void ShowBlinkersNotification(const Notice& notice) override { hint = notice; }
    void HideNotices() override {}
    void UpdateDamage() override {}
    float WheelAngle() const override { return 0; }
    void UpdateSpeed(float) override {}
    bool OfferRevive(std::function<void(bool)> /*answered*/) override { return false; }
    void ShowOnScreenUI() override {}
    void HideOnScreenUI() override {}
    void HidePedals() override {}
    void EndFirstDriveTutorial() override {}
    bool IsInFirstDriveTutorial() const override { return false; }
};
