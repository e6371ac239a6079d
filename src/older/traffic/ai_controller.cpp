/*
 * Drives a car along its PathMover by changing that path's time, where less means faster. SpeedUp
 * lowers the upper limit highTime bit by bit after the start, while AIControl turns changes of
 * heading into a wheel angle and speeds up or brakes by it. Both go through SetTime, which keeps
 * the limits.
 */
#include "older/traffic/ai_controller.h"

#include "engine/core/field_types.h"

using namespace engine;

SCENE_FIELDS(AIController, initialAccelerationMultiplier, acceleration, brakePower, differenceFactor, time,
             timesPerSecond, wheels)
SCENE_OPERATIONS(AIController, AIControl)

void AIController::OnStart()
{
    carPath = Get<PathMover>();
    if (!carPath) return SetEnabled(false);
    highTime = time * differenceFactor * 10;
    carPath->ChangeSpeed(highTime);
    lastHeading = Owner().LocalAngles().y;
    lastPosition = Owner().Position();
    for (Animator* animation : Owner().GetAllInChildren<Animator>()) wheelAnims.emplace_back(animation);
    StartRoutine(SpeedUp());
    // Steps are scaled to 30 calls a second: at 60 the factor is 2 and the wheels turn 0.75
    // degrees a call, still 45 a second.
    correctionFactor = timesPerSecond / 30;
    correctedBearing = 1.5f / correctionFactor;
    acceleration /= correctionFactor;
    brakePower /= correctionFactor;
    CallEvery("AIControl", 2, 1 / timesPerSecond);
}

void AIController::SetTime(float seconds) { carPath->ChangeSpeed(Clamp(seconds, time, std::max(highTime, time))); }

Routine AIController::SpeedUp()
{
    const float factor = acceleration * initialAccelerationMultiplier + 1;
    while (highTime > time * differenceFactor)
    {
        co_await Seconds(0.05f);
        highTime /= factor;
        SetTime(carPath->time - acceleration * initialAccelerationMultiplier);
    }
    highTime = time * differenceFactor;
}

void AIController::AIControl()
{
    const float heading = Owner().LocalAngles().y;
    headingDif = DeltaAngle(lastHeading, heading);
    Steer();
    TurnWheels();
    // Brakes once the wheels are well turned and no longer turning further; Steer must have run,
    // as it sets both angles.
    const bool isInBend = std::abs(setWheelDir) > 10 && std::abs(lastWheelDir) >= std::abs(setWheelDir);
    SetTime(carPath->time + (isInBend ? brakePower : -acceleration));
    lastHeading = heading;
    lastPosition = Owner().Position();
}

void AIController::Steer()
{
    if (std::abs(headingDif) >= 0.8f)
        wheelDir = Clamp(wheelDir + headingDif / correctionFactor, -30.0f, 30.0f);
    else if (std::abs(wheelDir) > 0.3f)
        wheelDir /= 1.5f;
    else if (std::abs(headingDif) <= 0.2f)
        wheelDir = 0;
    lastWheelDir = setWheelDir;
    // Small differences are ignored, which keeps the wheels from trembling.
    if (std::abs(wheelDir - setWheelDir) >= 2)
        setWheelDir += wheelDir > setWheelDir ? correctedBearing : -correctedBearing;
}

void AIController::TurnWheels()
{
    // Needs the position of the last call, so AIControl stores the new one only afterwards.
    const float driven = glm::distance(Owner().Position(), lastPosition);
    for (size_t i = 0; i < wheels.size(); ++i)
        if (wheels[i]) wheels[i]->SetLocalAngles({0, i < 2 ? setWheelDir : 0, 0});
    for (const Ref<Animator>& wheel : wheelAnims)
        if (wheel) wheel->speed = driven * correctionFactor * 40;
}
