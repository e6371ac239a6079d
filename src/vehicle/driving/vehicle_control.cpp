#include "vehicle/driving/vehicle_control.h"

#include "core/state/settings.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/render/light.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "vehicle/drive/speed.h"

SCENE_FIELDS(ConnectWheel, frontWheelDrive, frontRight, frontLeft, backWheelDrive, backRight, backLeft)
SCENE_FIELDS(WheelSetting, Radius, Weight, Distance)
SCENE_FIELDS(CarWheels, wheels, setting)
SCENE_FIELDS(HitGround, tag, grounded, brakeSound, groundSound, brakeColor)
SCENE_FIELDS(CarSetting, carSteer, hitGround, springs, dampers, carPower, shiftPower, brakePower, rollingBrake,
             corneringDrag, reverseDelay, shiftCentre, maxSteerAngle, shiftDownRPM, shiftUpRPM, idleRPM, stiffness,
             automaticGear, gears, LimitBackwardSpeed, LimitForwardSpeed)
SCENE_FIELDS(CarSounds, IdleEngine, LowEngine, HighEngine, switchGear, CrashSound)
SCENE_FIELDS(CarParticles, brakeParticlePerfab, shiftParticle1, shiftParticle2)
SCENE_FIELDS(CarLights, brakeLights, reverseLights)
SCENE_FIELDS(VehicleControl, carWheels, carSetting, carLights, carSounds, carParticles, secondaryWheels,
             secondarywheelFollowFront, currentGear, efficiencyTable, efficiencyTableStep, initialPitch, ShiftTimeValue,
             headLights, dipperLights, brakeLightsObj, reverseLights, rightBlinker, leftBlinker, brakeLightMat,
             brakeLightMaterial)
SCENE_OPERATIONS(VehicleControl, CarAccelForward, CarAccelBack, CarSteer, CarHandBrake, CarShift, ReverGearOn,
                 UpdateManualDrive, StopVehicle, StartVehicle, ShiftUp, ShiftDown, ToggleUpperDipper, Headlights,
                 HeadlightsOn, UpdateNightBrakeLights, SetTailLights, SetReverseLights, StartRightBlinker,
                 StartLeftBlinker, CarCrashed)

// The steps below are parts of one: what they ease by so much a step would be another car at another step length.
namespace
{

// Steering, as parts of the full lock.
constexpr float SteerStep = 0.07f;       // a step towards where the player steers, with the brake assistant
constexpr float SteerBackStep = 0.12f;   // back again, in a quarter of a second: the turn is over
constexpr float FreeSteerStep = 0.45f;   // without the assistant
constexpr float HardSteering = 0.2f;     // from here on the assistant slows a fast car
constexpr float TurnOfWheelModel = -120; // degrees of the steering wheel at full lock

// Pedals, as parts of the full way in a step. A key knows no light touch: short presses on the brake are light ones.
constexpr float GasStep = 0.2f, BrakeStep = 0.1f, BrakeReleaseStep = 0.45f;

// Of the top speed, and of this the catalogue's dragfactor: there bends are too fast.
constexpr float FastPart = 0.5f;

// The engine, in revolutions a minute. What it asks for and what it does follow the pedal and the wheels with some weight:
// these parts of the way in a step.
constexpr float HighestRPM = 5500, RPMAfterLimit = 5200; // the limiter lets it hunt between the two
constexpr float PedalToEngine = 0.1f, WheelsToEngine = 0.05f;

}

void VehicleControl::OnCreate()
{
    if (carSetting.automaticGear)
        NeutralGear = false;
    else
        currentGear = 0;
    myRigidbody = Get<RigidBody>();
    const auto& [front, frontRight, frontLeft, back, backRight, backLeft] = carWheels.wheels;
    if (!myRigidbody || !frontRight || !frontLeft || !backRight || !backLeft)
    {
        log::Error("{}: a car that drives needs a RigidBody and the models of its four wheels", Owner().Path());
        SetEnabled(false);
        return;
    }
    const float lock = carSetting.maxSteerAngle;
    wheels = {{{.wheel = frontRight, .maxSteer = lock, .drive = front},
               {.wheel = frontLeft, .maxSteer = lock, .drive = front},
               {.wheel = backRight, .drive = back, .isRear = true},
               {.wheel = backLeft, .drive = back, .isRear = true}}};
    for (WheelComponent& wheel : wheels) MakeWheel(wheel);
    if (carSetting.carSteer) steerCurAngle = carSetting.carSteer->LocalAngles();
}

void VehicleControl::MakeWheel(WheelComponent& wheel)
{
    const std::string name = wheel.wheel->name + "WheelCollider";
    Object* place = Owner().Find(name); // the copy of a car that drives has it already
    if (!place)
    {
        place = &CreateObject(name, &Owner());
        place->layer = Owner().layer;
        place->SetPosition(wheel.wheel->Position());
        place->Add<WheelCollider>();
    }
    wheel.startPos = place->LocalPosition();
    wheel.collider = place->Get<WheelCollider>();
    wheel.collider->radius = carWheels.setting.Radius;
    wheel.collider->mass = carWheels.setting.Weight;
    wheel.collider->suspensionDistance = carWheels.setting.Distance;
    wheel.collider->spring = carSetting.springs;
    wheel.collider->damper = carSetting.dampers;
    // Until a step says better, and in pictures, it stands as the car's weight has it.
    const Vector3 model = wheel.wheel->LocalPosition();
    wheel.wheel->SetLocalPosition({model.x, wheel.startPos.y - carWheels.setting.Distance / 2, model.z});
}

void VehicleControl::OnStart()
{
    activeControl = true;
    UpdateManualDrive();
    if (const auto catalogue = CarDynamicData::Instance()) carSetting.brakePower *= catalogue->brakeboost;
    isNight = Daylight::IsNight();
    LightForTheHour();
}

// ---- the controls

void VehicleControl::CarAccelForward(float amount)
{
    brake = false;
    accelFwd = amount;
}

void VehicleControl::CarAccelBack(float amount)
{
    accelBack = amount;
    if (IsReverseSelected()) brake = amount < 0; // there the pedal does nothing but brake
}

void VehicleControl::ReverGearOn(bool on)
{
    reverseGearActive = on;
    CarAccelBack(accelBack);
}

void VehicleControl::UpdateManualDrive() { manualGearDrive = KRVGameConstants::IsManualTransmission; }

void VehicleControl::StopVehicle()
{
    activeControl = false;
    myRigidbody->SetVelocity(Vector3(0));
    myRigidbody->SetAngularVelocity(Vector3(0));
    myRigidbody->isKinematic = true;
    accel = pedals = 0;
    lowVolume = 0;
}

void VehicleControl::StartVehicle()
{
    activeControl = true;
    myRigidbody->isKinematic = false;
    accel = pedals = 0;
}

void VehicleControl::MoveVehicleToPosition(Vector3 position) { myRigidbody->MovePosition(position); }

void VehicleControl::ReadControls()
{
    if (!activeControl)
    {
        shift = brake = false;
        steer = accel = pedals = 0;
        return;
    }
    const bool hasAssistant = KRVGameConstants::ABSOn;
    const float wanted = Clamp(steerAmount, -1.0f, 1.0f); // the most sensitive tilt asks for more than the lock
    const bool returns = steer * (wanted - steer) < 0;
    const float step = !hasAssistant ? FreeSteerStep : returns ? SteerBackStep : SteerStep;
    steer = MoveToward(steer, wanted, step * (returns ? std::max(steerPace, 1.0f) : steerPace));
    SlowInBend(hasAssistant && isGasOn());
    const float foot = accelFwd != 0 ? accelFwd : IsReverseSelected() ? 0 : accelBack;
    if (foot < 0)
        pedals = MoveToward(std::min(pedals, 0.0f), foot, BrakeStep);
    else
        pedals = MoveToward(pedals, foot, pedals < 0 ? BrakeReleaseStep : GasStep);
    accel = carWheels.wheels.frontWheelDrive || carWheels.wheels.backWheelDrive ? pedals : 0;
}

// The assistant takes speed from a car that steers hard with gas.
void VehicleControl::SlowInBend(bool isWatching)
{
    constexpr float UsualFactor = 0.45f;
    const auto catalogue = CarDynamicData::Instance();
    const float fastBend = carSetting.LimitForwardSpeed * FastPart * (catalogue ? catalogue->dragfactor : UsualFactor);
    const bool slows = isWatching && std::abs(steer) > HardSteering && speed > fastBend;
    myRigidbody->drag = slows ? std::min(myRigidbody->drag + 0.5f, carSetting.corneringDrag) : 0;
}

float VehicleControl::SteerFor(float pull) const
{
    const float velocity = std::max(speed / ShownSpeed(1), 0.1f);
    const float wheelbase = wheels[0].startPos.z - wheels[2].startPos.z;
    const float angle = glm::degrees(std::atan(wheelbase * pull / (velocity * velocity)));
    return std::min(angle / (carSetting.maxSteerAngle * LockShare()), 1.0f);
}

// ---- the step

void VehicleControl::OnFixedStep()
{
    TurnSecondaryWheels();
    MeasureSpeed();
    myRigidbody->SetCenterOfMass(carSetting.shiftCentre);
    ReadControls();
    if (carSetting.carSteer)
        carSetting.carSteer->SetLocalAngles(steerCurAngle + Vector3(0, 0, steer * TurnOfWheelModel));
    ChangeGears();
    SwitchLamps();

    wantedRPM = Lerp(wantedRPM, accel * HighestRPM, PedalToEngine);
    float sum = 0;
    int driven = 0;
    for (WheelComponent& wheel : wheels)
    {
        if (wheel.drive)
        {
            const bool isFree = NeutralGear || (brake && currentGear < 2);
            sum += isFree ? accel * carSetting.idleRPM : wheel.collider->Rpm();
            ++driven;
        }
        Brake(wheel);
        ShiftWithPower();
        ShowWheel(wheel);
    }

    const float average = sum / std::max(driven, 1);
    motorRPM = Lerp(motorRPM, std::abs(average * carSetting.gears[currentGear]), WheelsToEngine);
    if (motorRPM > HighestRPM) motorRPM = RPMAfterLimit;
    const int band = static_cast<int>(motorRPM / efficiencyTableStep), highest = std::ssize(efficiencyTable) - 1;
    for (WheelComponent& wheel : wheels) Drive(wheel, efficiencyTable.at(Clamp(band, 0, highest)));
    SoundEngine();
}

void VehicleControl::TurnSecondaryWheels()
{
    const Object& back = *wheels[2].wheel;
    const Object& like = secondarywheelFollowFront ? *wheels[0].wheel : back;
    for (const Ref<Object>& wheel : secondaryWheels)
    {
        if (!wheel) continue;
        const Vector3 place = wheel->LocalPosition();
        wheel->SetLocalPosition({place.x, back.LocalPosition().y, place.z});
        wheel->SetLocalRotation(like.LocalRotation());
    }
}
