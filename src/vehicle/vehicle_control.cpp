#include "vehicle/vehicle_control.h"

#include "core/state/settings.h"
#include "engine/app/app.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/light.h"
#include "vehicle/speed.h"

SCENE_FIELDS(ConnectWheel, frontWheelDrive, frontRight, frontLeft, backWheelDrive, backRight, backLeft)
SCENE_FIELDS(WheelSetting, Radius, Weight, Distance)
SCENE_FIELDS(CarWheels, wheels, setting)
SCENE_FIELDS(HitGround, tag, grounded, brakeSound, groundSound, brakeColor)
SCENE_FIELDS(CarSetting, carSteer, hitGround, springs, dampers, carPower, shiftPower, brakePower, rollingBrake,
             corneringDrag, reverseDelay, shiftCentre, maxSteerAngle, shiftDownRPM, shiftUpRPM, idleRPM, stiffness,
             automaticGear, gears, LimitBackwardSpeed, LimitForwardSpeed)
SCENE_FIELDS(CarSounds, IdleEngine, LowEngine, HighEngine, switchGear, CrashSound)
SCENE_FIELDS(CarParticles, brakeParticlePerfab, shiftParticle1, shiftParticle2)
SCENE_FIELDS(VehicleControl, carWheels, carSetting, carSounds, carParticles, secondaryWheels, secondarywheelFollowFront,
             currentGear, initialPitch, ShiftTimeValue, headLights, dipperLights, brakeLightsObj, reverseLights,
             rightBlinker, leftBlinker)
SCENE_OPERATIONS(VehicleControl, CarAccelForward, CarAccelBack, CarSteer, CarHandBrake, CarShift,
                 SetAccelerationPressed, ReverGearOn, UpdateManualDrive, StopVehicle, StartVehicle, ShiftUp, ShiftDown,
                 ToggleUpperDipper, HeadlightsOn, SetTailLights, SetReverseLights, StartRightBlinker, StartLeftBlinker,
                 CarCrashed)

// The steps below are parts of one: what they ease by so much a step would be another car at another step length.
namespace
{

// Steering, as parts of the full lock.
constexpr float SteerStep = 0.07f;       // a step towards where the player steers, with the brake assistant
constexpr float FreeSteerStep = 0.45f;   // and without
constexpr float KeySteerStep = 0.2f;     // by a developer's keys
constexpr float HardSteering = 0.2f;     // from here on the assistant slows a fast car, and no power shift begins
constexpr float TurnOfWheelModel = -120; // degrees of the steering wheel at full lock
constexpr float EasedSteering = 0.02f;   // part of the way that sliding wheels turn in a step

// Pedals, as parts of the full way in a step.
constexpr float PedalStep = 0.45f, FreeBrakeStep = 0.75f;

// Speeds, as the speedometer shows them.
constexpr float FastPart = 0.45f / 2; // of the top speed, where the assistant begins to slow in bends
constexpr float Standing = 1;
constexpr float StartsBelow = 5;   // from reverse into the first gear, and back
constexpr float SlowestShift = 10; // no higher gear before
constexpr float FastRoll = 100;    // tyres then hold less the more they steer
constexpr float HardStop = 10;     // lost in one step only by hitting something

// The engine, in revolutions a minute.
constexpr float HighestRPM = 5500, RPMAfterLimit = 5200;
constexpr float EfficiencyStep = 250;
constexpr float Efficiency[] = {0.6f, 0.65f, 0.7f, 0.75f, 0.8f, 0.85f, 0.9f,  1,    1,    0.95f, 0.8f,
                                0.7f, 0.6f,  0.5f, 0.45f, 0.4f, 0.36f, 0.33f, 0.3f, 0.2f, 0.1f,  0.05f};

constexpr float AtLimitBrake = 2000;    // newton metres: holds a car at its top speed
constexpr float PushOfFreeWheel = 5000; // newtons downwards for each wheel in the air, so that the car lands soon

// What another car's hit adds to the slip, which divides the grip.
constexpr float SlipOfTouch = 5;   // while another car pushes
constexpr float LooseSteering = 2; // from here on the wheels follow the steering slowly

}

void VehicleControl::OnCreate()
{
    controlMode = app::IsDevelopmentEditor() ? ControlMode::simple : ControlMode::touch;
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
}

void VehicleControl::OnStart()
{
    activeControl = true;
    UpdateManualDrive();
    isNight = Daylight::IsNight();
    LightForTheHour();
}

// ---- the controls

void VehicleControl::CarAccelForward(float amount)
{
    brake = false;
    accelFwd = amount;
    isGasOn = amount > 0;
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
    accel = 0;
    lowVolume = 0;
}

void VehicleControl::StartVehicle()
{
    activeControl = true;
    myRigidbody->isKinematic = false;
    accel = 0;
}

void VehicleControl::MoveVehicleToPosition(Vector3 position) { myRigidbody->MovePosition(position); }

void VehicleControl::ReadControls()
{
    if (!activeControl)
    {
        shift = brake = false;
        steer = accel = 0;
        return;
    }
    const bool hasAssistant = KRVGameConstants::ABSOn;
    if (controlMode == ControlMode::simple)
        ReadKeys(hasAssistant);
    else
        ReadPedals(hasAssistant);
    if (!carWheels.wheels.frontWheelDrive && !carWheels.wheels.backWheelDrive) accel = 0;
}

void VehicleControl::ReadKeys(bool hasAssistant)
{
    const float pedal = input::Axis("Vertical");
    isGasOn = pedal > 0;
    brake = input::IsKeyDown("Space");
    shift = input::IsKeyDown("Left Shift") || input::IsKeyDown("Right Shift");
    steer = MoveToward(steer, input::Axis("Horizontal"), KeySteerStep);
    accel = SlowsInBend(hasAssistant) ? 0 : pedal * (hasAssistant ? Clamp(1 - 500 * std::abs(steer), 0.1f, 1.0f) : 1);
}

void VehicleControl::ReadPedals(bool hasAssistant)
{
    steer = MoveToward(steer, steerAmount, hasAssistant ? SteerStep : FreeSteerStep);
    if (SlowsInBend(hasAssistant && accelerationPressed)) return;
    if (accelFwd != 0)
        accel = MoveToward(accel, accelFwd, PedalStep);
    else
        accel = -MoveToward(accel, IsReverseSelected() ? 0 : -accelBack, hasAssistant ? PedalStep : FreeBrakeStep);
}

// The assistant takes speed from whoever steers hard with gas.
bool VehicleControl::SlowsInBend(bool isWatching)
{
    const bool slows = isWatching && std::abs(steer) > HardSteering && speed > carSetting.LimitForwardSpeed * FastPart;
    myRigidbody->drag = slows ? std::min(myRigidbody->drag + 0.5f, carSetting.corneringDrag) : 0;
    return slows;
}

// ---- the gearbox

void VehicleControl::ChangeGears()
{
    if (manualGearDrive) SetReverseLights(reverseGearActive);
    if (IsReverseSelected())
    {
        currentGear = 0;
        accel = -std::abs(accel);
    }
    else if (carSetting.automaticGear)
        ChangeGearsBySpeed();

    if (speed < Standing) Backward = true;
    if (currentGear != 0)
        Backward = false;
    else if (Backward && speed < carSetting.gears[0] * -10)
        accel = -accel; // the ratio is negative too, so that this drives backwards
}

void VehicleControl::ChangeGearsBySpeed()
{
    if (currentGear == 0 && accel > 0)
    {
        if (speed < StartsBelow) ShiftUp();
    }
    else if (currentGear == 1 && accel < 0)
    {
        if (slowFor > carSetting.reverseDelay && !manualGearDrive) ShiftDown();
    }
    else if (motorRPM > carSetting.shiftUpRPM && accel > 0 && speed > SlowestShift && !brake)
        ShiftUp();
    else if (motorRPM < carSetting.shiftDownRPM && currentGear >= 2)
        ShiftDown();
}

void VehicleControl::ShiftUp()
{
    if (time::SinceSceneLoad() < shiftDelay || currentGear + 1 >= static_cast<int>(carSetting.gears.size())) return;
    if (carSounds.switchGear) carSounds.switchGear->Play();
    if (carSetting.automaticGear || currentGear > 0 || NeutralGear)
        ++currentGear, NeutralGear = false;
    else
        NeutralGear = true; // from reverse
    EndShift(1);
}

void VehicleControl::ShiftDown()
{
    if (time::SinceSceneLoad() < shiftDelay || (currentGear == 0 && !NeutralGear)) return;
    if (currentGear > 0) --currentGear;
    NeutralGear = !carSetting.automaticGear && currentGear == 0 && !NeutralGear; // from there into reverse
    EndShift(0.1f);
}

void VehicleControl::EndShift(float pause)
{
    shiftDelay = time::SinceSceneLoad() + pause;
    shiftTime = ShiftTimeValue;
    SetReverseLights(currentGear == 0 && !NeutralGear);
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

    wantedRPM = accel * HighestRPM * 0.1f + wantedRPM * 0.9f;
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
    motorRPM = motorRPM * 0.95f + std::abs(average * carSetting.gears[currentGear]) * 0.05f;
    if (motorRPM > HighestRPM) motorRPM = RPMAfterLimit;
    const int band = static_cast<int>(motorRPM / EfficiencyStep);
    for (WheelComponent& wheel : wheels) Drive(wheel, Efficiency[std::min<int>(band, std::size(Efficiency) - 1)]);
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

void VehicleControl::MeasureSpeed()
{
    speed = ShownSpeed(glm::length(myRigidbody->Velocity()));
    if (speed < lastSpeed - HardStop && slip < 10) slip = lastSpeed / 15;
    lastSpeed = speed;
    slowFor = speed < StartsBelow ? slowFor + time::Delta() : 0;
    slip2 = MoveToward(slip2, 0, 0.1f);
}

void VehicleControl::Brake(WheelComponent& wheel)
{
    WheelCollider& collider = *wheel.collider;
    if (accel < 0 || (brake && wheel.isRear))
    {
        slip = accel > 0 ? Lerp(slip, 5, accel * 0.01f) : Lerp(slip, 1, speed > Standing ? 0.002f : 0.02f);
        wantedRPM = 0;
        collider.brakeTorque = carSetting.brakePower;
        wheel.rotation = w_rotate;
    }
    else if (!brake)
    {
        collider.brakeTorque = accel == 0 || NeutralGear ? carSetting.rollingBrake : 0;
        slip = Lerp(slip, speed > FastRoll ? std::abs(steer) + 1 : speed > 0 ? 1.5f : 0.01f, 0.02f);
        w_rotate = wheel.rotation;
    }
    const float stiffness = carSetting.stiffness / (slip + slip2);
    collider.forwardFriction = {.extremumSlip = 2, .asymptoteSlip = 20, .asymptoteValue = 5000, .stiffness = stiffness};
    collider.sidewaysFriction = {
        .extremumSlip = std::abs(steer) + 0.2f, .asymptoteSlip = 2, .asymptoteValue = 7500, .stiffness = stiffness};
}

// More torque for as long as the reserve lasts: 10 of it are used in a second and wheel, and 5 come back.
void VehicleControl::ShiftWithPower()
{
    constexpr float Slowest = 50, Ready = 20;
    const bool isShifting = shift && currentGear >= 2 && speed > Slowest && shifmotor && std::abs(steer) < HardSteering;
    if (isShifting)
    {
        if (powerShift == 0) shifmotor = false;
        powerShift = MoveToward(powerShift, 0, time::Delta() * 10);
    }
    else
    {
        if (powerShift > Ready) shifmotor = true;
        powerShift = MoveToward(powerShift, 100, time::Delta() * 5);
    }
    const bool hasMore = isShifting && powerShift > 0;
    curTorque = hasMore ? carSetting.shiftPower : carSetting.carPower;
    if (carParticles.shiftParticle1 && carParticles.shiftParticle2)
        for (auto* flame : {&carParticles.shiftParticle1, &carParticles.shiftParticle2})
            (*flame)->rate = Lerp((*flame)->rate, hasMore ? 50 : 0, time::Delta() * 10);
}

void VehicleControl::ShowWheel(WheelComponent& wheel)
{
    const WheelCollider& collider = *wheel.collider;
    wheel.rotation = Repeat(wheel.rotation + time::Delta() * collider.Rpm() * 360 / 60, 360);
    wheel.rotation2 = Lerp(wheel.rotation2, collider.steerAngle, 0.1f);
    wheel.wheel->SetLocalAngles({wheel.rotation, wheel.rotation2, 0});

    Vector3 place = wheel.wheel->LocalPosition();
    WheelHit hit;
    if (collider.GetGroundHit(hit))
    {
        WhirlUpDust(wheel, hit);
        const float height = glm::dot(wheel.wheel->Position() - hit.point, Owner().Up()) / Owner().Scale().x;
        place.y = Clamp(place.y - (height - collider.radius), -10.0f, wheel.startPos.y);
    }
    else
    {
        if (wheel.dust) wheel.dust->emits = false;
        myRigidbody->AddForce({0, -PushOfFreeWheel, 0});
        place.y = wheel.startPos.y - carWheels.setting.Distance;
    }
    wheel.wheel->SetLocalPosition(place);
}

void VehicleControl::Drive(WheelComponent& wheel, float efficiency)
{
    WheelCollider& collider = *wheel.collider;
    const float limit = currentGear > 0 ? carSetting.LimitForwardSpeed : carSetting.LimitBackwardSpeed;
    if (wheel.drive)
    {
        if (std::abs(collider.Rpm()) > std::abs(wantedRPM) || brake || accel == 0 || NeutralGear)
            collider.motorTorque = 0;
        else if (speed < limit)
            collider.motorTorque = curTorque * carSetting.gears[currentGear] * efficiency + collider.motorTorque * 0.9f;
        else
        {
            collider.motorTorque = 0;
            collider.brakeTorque = AtLimitBrake;
        }
    }
    const float angle = steer * wheel.maxSteer;
    collider.steerAngle = brake || slip2 > LooseSteering
                              ? Lerp(collider.steerAngle, angle, EasedSteering)
                              : angle / Clamp(speed / carSetting.maxSteerAngle, 1.0f, carSetting.maxSteerAngle);
}

// ---- other cars

void VehicleControl::OnCollisionEnter(const Collision& collision)
{
    auto* other = collision.OtherObject().GetInParents<VehicleControl>();
    if (!other) return;
    other->slip2 = Clamp(glm::length(collision.relativeVelocity), 0.0f, 10.0f);
    // Neither rolls over the other nor flies up.
    myRigidbody->SetAngularVelocity(myRigidbody->AngularVelocity() * Vector3(-0.5f, 0.5f, -0.5f));
    myRigidbody->SetVelocity(myRigidbody->Velocity() * Vector3(1, 0.5f, 1));
}

void VehicleControl::OnCollisionStay(const Collision& collision)
{
    if (auto* other = collision.OtherObject().GetInParents<VehicleControl>()) other->slip2 = SlipOfTouch;
}
