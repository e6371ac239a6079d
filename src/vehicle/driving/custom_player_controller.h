// What a collision costs the player: health, and against people and trains the whole drive. Stands on the player's car.
#pragma once

#include "vehicle/drive/notice.h"
#include "vehicle/driving/vehicle_control.h"

class LevelController;

class CustomPlayerController : public Component
{
    COMPONENT(CustomPlayerController)

public:
    bool readyToCollide = true;  // a collision may cost health
    bool canTakeDamage = true;   // it counts as one at all: a crash has many contacts
    bool noDamage = true;        // the next hit is free, where only every second one costs health
    float SpeedReduction = 0.5f; // of the top speed, in the first lessons
    double crashedAt = -1000;    // the time of the last crash
    size_t deed = 0;             // which that was, of judge::deeds; 0: it has cost no star
    static inline Event<const Collision&> crashed;

    Notice msg1, msg2; // after the first hit, and with one health point left
    Ref<VehicleControl> myVehicle;

    Routine ActivateCollisionDelay(); // a revived car can't be hurt for a while
    void Collide() { readyToCollide = true; }
    void CanTakeDamage() { canTakeDamage = true; }

private:
    void OnStart() override;
    void OnFrame() override;
    void OnFixedStep() override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnCollisionStay(const Collision& collision) override;

    bool IsGround(const Collision& collision) const;
    bool IsHitStanding(const Collision& collision);
    void LoseHealth(const Collision& collision, LevelController& level);
    bool HitSomebody(const Collision& collision, const LevelController& level);
    void Say(Mood mood, const Notice& notice);
    void Warn(const Notice& notice);
    void TellHowToReverse();

    Vector3 velocity{0};      // before the collisions of this step
    double pushedAt = -1000;  // the last moment at which something hit the car where it stood
    double touchedAt = -1000; // the last moment at which the car leant against something
    Ref<Object> touched;      // which that was
    float pushedFor = 0;      // seconds of gas against it, in vain
    double toldAt = -1000;    // how the car is, or how it gets away from there
    double brakesSince = 0;   // with a foot that stays there
    double toldAfter = 0;     // the crash after which the driver was last told how
};
