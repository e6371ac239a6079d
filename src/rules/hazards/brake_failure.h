// The brakes fail on a hill. The car runs on, without pedals or steering, and comes to rest in time if it was slow enough: then
// the level is won. Behind that place lies a LevelEndZone, where it is lost.
#pragma once

#include "engine/physics/collider.h"

class BrakeFail_Trigger : public Component
{
    COMPONENT(BrakeFail_Trigger)

public:
    float SlowTimeScale = 0.01f; // of the game, until the player has read what happens
    float PopUpDelay = 1;        // seconds of the slowed game: with 0.01 it is one of his

    void ShowPopUp();

private:
    void OnTriggerEnter(Collider& other) override;
    void OnDestroy() override;
    void TakeControls();
};

class BrakeFailEndZone : public Component
{
    COMPONENT(BrakeFailEndZone)

public:
    float StopSpeedThreshold = 0.5f; // as the speedometer shows it
    bool isStopped = false;

private:
    void OnTriggerStay(Collider& other) override;
    void Won();
};

// On the content of its dialog: while it is there, the car takes no damage.
class SafePopup : public Component
{
    COMPONENT(SafePopup)

private:
    void OnCreate() override;
};
