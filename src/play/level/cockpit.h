// Engine, belt and pedals of the running level. The display's controls call these operations, and it shows how all stands.
//
// Starting the engine and putting the belt on before driving off pays.
#pragma once

#include "engine/core/event.h"
#include "rules/zones/seat_belt.h"

class LevelController;
class VehicleControl;

class Cockpit
{
public:
    explicit Cockpit(LevelController& level) : level(level) {}

    // ---- The pedals: a press, and 0 for the release

    void Accelerate(float value); // above 0
    void Brake(float value);      // below 0
    void ReleasePedals();

    // ---- The switches

    void SwitchEngine(bool isOn);
    static inline Event<bool> engineSwitched; // by its switch or a pedal
    void StartEngine();                       // as a pedal does, without pay
    void PutOnBelt();
    void StaysReady(); // the drive begins again: both count as done
    const SeatBelt& Belt() const { return belt; }

    // Engine and belt pay again only after a drive.
    void CountWay(float metres);
    void CountEnd();

private:
    void PedalUsed();
    void DriveOff();
    void SwitchHighBeamOn(VehicleControl& car);
    float Power() const;

    LevelController& level;
    SeatBelt belt;
    bool startEngineByAccBrake = false;
    bool isUpperDipperActivated = false; // the high beam has come by itself at night, or the driver had chosen a beam
};
