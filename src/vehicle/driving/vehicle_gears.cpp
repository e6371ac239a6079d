// How a car changes its gears, by its speed or by the player's lever.

#include "engine/core/time.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{

// Seconds in which no other gear comes.
constexpr float PauseAfterShiftUp = 1, PauseAfterShiftDown = 0.1f;

// Speeds, as the speedometer shows them.
constexpr float AtRest = 1;
constexpr float FirstGearBelow = 5; // from reverse
constexpr float SlowestShift = 10;  // no higher gear before

constexpr float MeansReverse = 1; // seconds on the brake: less is a foot that makes sure of a stop

}

void VehicleControl::ChangeGears()
{
    // At a red light the foot stays on the brake. Only a press that begins at rest reverses.
    const bool brakes = accelFwd == 0 && accelBack < 0;
    if (!brakes) asksForReverse = speed < AtRest;
    brakesFor = brakes ? brakesFor + time::Delta() : 0;
    meansReverse = currentGear == 0 && (meansReverse || brakesFor > MeansReverse);
    if (manualGearDrive) SetReverseLights(reverseGearActive);
    if (IsReverseSelected())
    {
        currentGear = 0;
        accel = -std::abs(accel);
    }
    else if (carSetting.automaticGear)
        ChangeGearsBySpeed();

    if (speed < AtRest) Backward = true;
    if (currentGear != 0)
        Backward = false;
    else if (Backward && speed < carSetting.gears[0] * -10)
    {
        constexpr float Gentle = 0.5f, Firm = 1.2f; // of the gas, at first; seconds until all of it
        const float foot =
            brakesFor > 0 ? Clamp(brakesFor / Firm, Gentle, 1.0f) : 1; // a short press is for a metre or two
        accel = -accel * foot; // the ratio is negative too, so that this drives backwards
    }
}

bool VehicleControl::IsHeldByBrake() const
{
    return brakesFor > 0 && !asksForReverse && speed < AtRest && !manualGearDrive;
}

void VehicleControl::ChangeGearsBySpeed()
{
    if (manualGearDrive && currentGear == 0) LeaveReverse(); // as the lever says: else the brake would go on backwards
    if (currentGear == 0 && accel > 0)
    {
        if (speed < FirstGearBelow) ShiftUp();
    }
    else if (currentGear == 0 && accel == 0)
    {
        if (speed < AtRest && !meansReverse) LeaveReverse();
    }
    else if (currentGear == 1 && accel < 0)
    {
        if (asksForReverse && brakesFor > carSetting.reverseDelay && !manualGearDrive) ShiftDown();
    }
    else if (motorRPM > carSetting.shiftUpRPM && accel > 0 && speed > SlowestShift && !brake)
        ShiftUp();
    else if (motorRPM < carSetting.shiftDownRPM && currentGear >= 2)
        ShiftDown();
}

// Without the pause after a shift: the next press may mean it.
void VehicleControl::LeaveReverse()
{
    currentGear = 1;
    SetReverseLights(false);
}

void VehicleControl::ShiftUp()
{
    if (time::SinceSceneLoad() < shiftDelay || currentGear + 1 >= static_cast<int>(carSetting.gears.size())) return;
    if (carSounds.switchGear) carSounds.switchGear->Play();
    if (carSetting.automaticGear || currentGear > 0 || NeutralGear)
        ++currentGear, NeutralGear = false;
    else
        NeutralGear = true; // from reverse
    EndShift(PauseAfterShiftUp);
}

void VehicleControl::ShiftDown()
{
    if (time::SinceSceneLoad() < shiftDelay || (currentGear == 0 && !NeutralGear)) return;
    if (currentGear > 0) --currentGear;
    NeutralGear = !carSetting.automaticGear && currentGear == 0 && !NeutralGear; // from there into reverse
    EndShift(PauseAfterShiftDown);
}

void VehicleControl::EndShift(float pause)
{
    StartRoutine(ChangingGear());
    shiftDelay = time::SinceSceneLoad() + pause;
    shiftTime = ShiftTimeValue;
    SetReverseLights(currentGear == 0 && !NeutralGear);
}

Routine VehicleControl::ChangingGear()
{
    isShifting = true;
    co_await Seconds(0.05f);
    isShifting = false;
}
