/*
 * Turns engine speed and pedal into the pitch and volume of an AudioSource, and feeds those inputs
 * from a VehicleControl above. The feeder sets the limits once at the start and the rest in each
 * frame. The sound reads only its own fields, so it knows nothing of the vehicle.
 */
#include "older/vehicle/engine_sound.h"

#include "engine/audio/audio.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"

SCENE_FIELDS(EngineSound, engineCurrentRPM, maxRPMLimit, carCurrentSpeed, carMaxSpeed, isShifting, isReversing,
             gasPedalPressing, enableReverseGear, idlePitch, topPitch)
SCENE_FIELDS(Mobile_RPMFromRCK, mycar, car, MaxRPMLimit, rpmMultiplyFactor)

void EngineSound::OnFrame()
{
    auto* source = Get<AudioSource>();
    if (!source) return;
    constexpr float Idle = 0.45f, Shifting = 0.3f, Whine = 1.15f, Swell = 6; // the last one a second
    const float wanted = isShifting ? Shifting : gasPedalPressing ? 1 : Idle;
    // Closes a share of the gap: a frame of 0.02 seconds takes 12 percent, from 0.45 towards 1
    // that is 0.516. The clamp keeps frames longer than a sixth of a second from overshooting.
    volume += (wanted - volume) * Clamp01(time::Delta() * Swell);
    source->volume = volume;
    // Halfway to the limit, pitches of 0.5 and 2 give 1.25. The lower bound of 1 prevents a
    // division by zero.
    source->pitch = Lerp(idlePitch, topPitch, Clamp01(engineCurrentRPM / std::max(maxRPMLimit, 1.0f)));
    if (enableReverseGear && isReversing) source->pitch *= Whine;
}

void Mobile_RPMFromRCK::OnStart()
{
    mycar = Owner().GetInParents<VehicleControl>();
    car = mycar ? mycar->Owner() : Owner().Root();
    auto* sound = Get<EngineSound>();
    if (!mycar || !sound) return;
    sound->maxRPMLimit = MaxRPMLimit;
    sound->carMaxSpeed = mycar->carSetting.LimitForwardSpeed;
}

void Mobile_RPMFromRCK::OnFrame()
{
    // Without a control, this frame only looks for one on the car, and feeding goes on in the
    // next.
    if (!mycar) return void(mycar = car ? car->Get<VehicleControl>() : nullptr);
    auto* sound = Get<EngineSound>();
    if (!sound) return;
    sound->engineCurrentRPM = rpmMultiplyFactor * mycar->motorRPM;
    sound->carCurrentSpeed = mycar->speed;
    sound->isShifting = mycar->isShifting;
    if (sound->enableReverseGear) sound->isReversing = mycar->Backward;
    sound->gasPedalPressing = mycar->isGasOn() && !mycar->isShifting;
}
