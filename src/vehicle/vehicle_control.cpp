#include "vehicle/vehicle_control.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "vehicle/speed.h"

SCENE_FIELDS(ConnectWheel, frontWheelDrive, frontRight, frontLeft, backWheelDrive, backRight, backLeft)
SCENE_FIELDS(WheelSetting, Radius, Weight, Distance)
SCENE_FIELDS(CarWheels, wheels, setting)
SCENE_FIELDS(CarSetting, carSteer, springs, dampers, carPower, brakePower, rollingBrake, shiftCentre, maxSteerAngle,
             shiftDownRPM, shiftUpRPM, idleRPM, stiffness, automaticGear, gears, LimitBackwardSpeed, LimitForwardSpeed)
SCENE_FIELDS(VehicleControl, carWheels, carSetting)
SCENE_OPERATIONS(VehicleControl, CarAccelForward, CarAccelBack, CarSteer, CarHandBrake, StopVehicle, StartVehicle)

using engine::Lerp, engine::MoveToward, engine::Clamp;

namespace
{
constexpr float HardSteering = 0.2f;
constexpr float DragSpeed = 0.45f / 2; // part of the top speed above which hard steering slows the car down
constexpr float SlowestShift = 10, ReverseBelow = 5;
constexpr float HighestRPM = 5500;

// The engine's torque by its speed, in bands of 250 revolutions per minute.
constexpr float EfficiencyStep = 250;
constexpr float Efficiency[] = {0.6f, 0.65f, 0.7f, 0.75f, 0.8f, 0.85f, 0.9f,  1,    1,    0.95f, 0.8f,
                                0.7f, 0.6f,  0.5f, 0.45f, 0.4f, 0.36f, 0.33f, 0.3f, 0.2f, 0.1f,  0.05f};
}

void VehicleControl::OnCreate()
{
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
               {.wheel = backRight, .drive = back},
               {.wheel = backLeft, .drive = back}}};
    for (WheelComponent& wheel : wheels)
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
    if (carSetting.carSteer) steerCurAngle = carSetting.carSteer->LocalAngles();
}

void VehicleControl::OnStart() { activeControl = true; }

// ---- the controls

void VehicleControl::CarAccelForward(float amount)
{
    brake = false;
    accelFwd = amount;
}

void VehicleControl::CarAccelBack(float amount) { accelBack = amount; }

void VehicleControl::StopVehicle()
{
    activeControl = false;
    myRigidbody->SetVelocity(Vector3(0));
    myRigidbody->SetAngularVelocity(Vector3(0));
    myRigidbody->isKinematic = true;
    accel = 0;
}

void VehicleControl::StartVehicle()
{
    activeControl = true;
    myRigidbody->isKinematic = false;
    accel = 0;
}

void VehicleControl::ReadControls()
{
    if (!activeControl)
    {
        brake = false;
        steer = accel = 0;
        return;
    }
    steer = MoveToward(steer, steerAmount, 0.07f);
    const bool isHard = std::abs(steer) > HardSteering && speed > carSetting.LimitForwardSpeed * DragSpeed;
    if (isHard && accelerationPressed)
    {
        myRigidbody->drag = Clamp(myRigidbody->drag + 0.5f, 0.0f, 5.0f);
        return;
    }
    myRigidbody->drag = 0;
    accel = accelFwd != 0 ? MoveToward(accel, accelFwd, 0.45f) : -MoveToward(accel, -accelBack, 0.45f);
}

// ---- the gearbox

void VehicleControl::ChangeGears()
{
    if (carSetting.automaticGear)
    {
        if (currentGear == 0 && accel > 0)
        {
            if (speed < ReverseBelow) ShiftUp();
        }
        else if (currentGear == 1 && accel < 0)
        {
            if (speed < ReverseBelow) ShiftDown();
        }
        else if (motorRPM > carSetting.shiftUpRPM && accel > 0 && speed > SlowestShift && !brake)
            ShiftUp();
        else if (motorRPM < carSetting.shiftDownRPM && currentGear >= 2)
            ShiftDown();
    }
    if (speed < 1) Backward = true;
    if (currentGear != 0)
        Backward = false;
    else if (Backward && speed < carSetting.gears[0] * -10)
        accel = -accel; // the ratio is negative too, so that this drives backwards
}

void VehicleControl::ShiftUp()
{
    const float now = time::SinceSceneLoad();
    if (now < shiftDelay || currentGear + 1 >= static_cast<int>(carSetting.gears.size())) return;
    ++currentGear;
    shiftDelay = now + 1;
}

void VehicleControl::ShiftDown()
{
    const float now = time::SinceSceneLoad();
    if (now < shiftDelay || currentGear == 0) return;
    --currentGear;
    shiftDelay = now + 0.1f;
}

// ---- the step

void VehicleControl::OnFixedStep()
{
    speed = ShownSpeed(glm::length(myRigidbody->Velocity()));
    myRigidbody->SetCenterOfMass(carSetting.shiftCentre);
    ReadControls();
    if (carSetting.carSteer) carSetting.carSteer->SetLocalAngles(steerCurAngle + Vector3(0, 0, steer * -120));
    ChangeGears();

    wantedRPM = accel * HighestRPM * 0.1f + wantedRPM * 0.9f;
    float sum = 0;
    int driven = 0;
    for (size_t i = 0; i < wheels.size(); ++i)
    {
        WheelComponent& wheel = wheels[i];
        if (wheel.drive)
        {
            sum += brake && currentGear < 2 ? accel * carSetting.idleRPM : wheel.collider->Rpm();
            ++driven;
        }
        Brake(wheel, i >= 2);
        ShowWheel(wheel);
    }

    const float average = sum / std::max(driven, 1);
    motorRPM = motorRPM * 0.95f + std::abs(average * carSetting.gears[currentGear]) * 0.05f;
    if (motorRPM > HighestRPM) motorRPM = 5200;
    const int band = static_cast<int>(motorRPM / EfficiencyStep);
    for (WheelComponent& wheel : wheels) Drive(wheel, Efficiency[std::min<int>(band, std::size(Efficiency) - 1)]);
}

void VehicleControl::Brake(WheelComponent& wheel, bool isRear)
{
    WheelCollider& collider = *wheel.collider;
    if (accel < 0 || (brake && isRear))
    {
        slip = accel > 0 ? Lerp(slip, 5, accel * 0.01f) : Lerp(slip, 1, speed > 1 ? 0.002f : 0.02f);
        wantedRPM = 0;
        collider.brakeTorque = carSetting.brakePower;
        wheel.rotation = w_rotate;
    }
    else if (!brake)
    {
        collider.brakeTorque = accel == 0 ? carSetting.rollingBrake : 0;
        slip = Lerp(slip, speed > 100 ? std::abs(steer) + 1 : speed > 0 ? 1.5f : 0.01f, 0.02f);
        w_rotate = wheel.rotation;
    }
    const float stiffness = carSetting.stiffness / slip;
    collider.forwardFriction = {.extremumSlip = 2, .asymptoteSlip = 20, .asymptoteValue = 5000, .stiffness = stiffness};
    collider.sidewaysFriction = {
        .extremumSlip = std::abs(steer) + 0.2f, .asymptoteSlip = 2, .asymptoteValue = 7500, .stiffness = stiffness};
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
        const float height = glm::dot(wheel.wheel->Position() - hit.point, Owner().Up()) / Owner().Scale().x;
        place.y = Clamp(place.y - (height - collider.radius), -10.0f, wheel.startPos.y);
    }
    else
    {
        myRigidbody->AddForce({0, -5000, 0});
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
        if (std::abs(collider.Rpm()) > std::abs(wantedRPM) || brake || accel == 0)
            collider.motorTorque = 0;
        else if (speed < limit)
            collider.motorTorque =
                carSetting.carPower * carSetting.gears[currentGear] * efficiency + collider.motorTorque * 0.9f;
        else
        {
            collider.motorTorque = 0;
            collider.brakeTorque = 2000;
        }
    }
    const float angle = steer * wheel.maxSteer;
    collider.steerAngle = brake ? Lerp(collider.steerAngle, angle, 0.02f)
                                : angle / Clamp(speed / carSetting.maxSteerAngle, 1.0f, carSetting.maxSteerAngle);
}
