// The brakes fail on a hill. The car runs on without pedals, and comes to rest in time if it was slow enough: then the level is
// won. Behind that place lies a LevelEndZone, where it is lost, as it is for a car that comes to rest anywhere else.
#pragma once

#include "engine/core/event.h"
#include "engine/physics/collider.h"

class BrakeFail_Trigger : public Component
{
    COMPONENT(BrakeFail_Trigger)

public:
    float SlowTimeScale = 0.01f; // of the game, until the player has read what happens
    float PopUpDelay = 1;        // seconds of the slowed game: 0.01 is a real second then
    bool canSteer = false;       // the way out isn't always straight ahead
    Event<> failed;              // from now on only the way out counts

    void ShowPopUp();

private:
    void OnTriggerEnter(Collider& other) override;
    void OnFrame() override;
    void OnDestroy() override;
    void TakeControls();

    bool isRunning = false; // the car, without pedals
    float rests = 0;        // seconds
};

class BrakeFailEndZone : public Component
{
    COMPONENT(BrakeFailEndZone)

public:
    float StopSpeedThreshold = 0.5f; // as the speedometer shows it
    float drag = 0;                  // metres per second squared, by which deep gravel slows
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
