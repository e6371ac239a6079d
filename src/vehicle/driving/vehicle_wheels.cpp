// What the wheels of a car do: they brake, pull and steer as well as their tyres hold. A car that hits another slides.

#include "engine/core/time.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/drive/speed.h"
#include "vehicle/driving/road_grip.h"
#include "vehicle/driving/vehicle_control.h"

// The steps below are parts of one: what they ease by so much a step would be another car at another step length.
namespace
{

constexpr float EasedSteering = 0.02f; // part of the way that sliding wheels turn in a step
constexpr float TorqueLetGo = 0.6f;    // part that is left a step later while the gas comes up

// Speeds, as the speedometer shows them.
constexpr float Standing = 1;
constexpr float FastRoll = 100; // tyres then hold less the more they steer
constexpr float HardStop = 10;  // lost in one step only by hitting something

// Part of a step's torque that the next one adds to its own: a pedal that is held brings ten times as much in the end.
constexpr float TorqueKept = 0.9f;

constexpr float AtLimitBrake = 2000;    // newton metres: holds a car at its top speed
constexpr float LimitReach = 3;         // beyond it, on the speedometer, until it brakes that hard
constexpr float PushOfFreeWheel = 5000; // newtons downwards for each wheel in the air, so that the car lands soon

// Slip of the tyres, a number that divides their grip, and the part of the way there in a step.
constexpr float SlipBraking = 1, SlipRolling = 1.5f, SlipAtRest = 0.01f, SlipHandbrake = 5;
constexpr float SlipStep = 0.02f, SlipStepBraking = 0.002f, SlipStepHandbrake = 0.01f;
constexpr float SlipOfCrash = 1.0f / 15; // for each unit of the speed before it
constexpr float HighestSlip = 10;        // of a crash, and of another car's hit
// What another car's hit adds to it.
constexpr float SlipOfTouch = 5;      // while another car pushes
constexpr float SlipStepOfHit = 0.1f; // that it loses in a step: the longest takes three seconds
constexpr float LooseSteering = 2;    // from here on the wheels follow the steering slowly

// Metres per second that a tyre slides when it grips best. Sideways that is later the more the player steers, so that a bend
// begins softly. Beyond it the grip stays: a car of this game never breaks away.
constexpr float BestForwardSlide = 2, BestSidewaysSlide = 0.2f;
constexpr float GripBeyond = 1;

constexpr float ModelSteerStep = 0.1f; // part of the way that the models of the wheels turn in a step, to look smooth
constexpr float LowestWheel = -10;     // metres below the car, where a model ends up at most

// The torque with which the tyre grips best. With more it would spin, and the engine howl.
float Traction(const WheelCollider& wheel)
{
    WheelHit hit;
    return wheel.GetGroundHit(hit) ? hit.force * wheel.forwardFriction.Peak() * wheel.radius : 0;
}

// Metres per second squared that a car gains at most in a bend as tight as the arrows steer it. A strong one would gain so
// much that it ran wide.
constexpr float GainInBend = 4, TightBend = 6, EasyBend = 3;

// The same in reverse, with all of the gas: by a short press, a strong car goes no farther back than others.
constexpr float GainInReverse = 5;

// The same on a slow street, straight ahead: a stronger car would be too fast for it before the foot is off the gas. Beyond that
// speed it may gain more, in proportion.
constexpr float GainOnSlowStreet = 11, SlowStreet = 40;

// Of one wheel, for so many metres per second squared.
float TorqueFor(float gain, const VehicleControl& car, const WheelCollider& wheel)
{
    const auto driven = std::ranges::count_if(car.wheels, [](const auto& each) { return each.drive; });
    return gain * car.myRigidbody->mass * wheel.radius / static_cast<float>(std::max<std::ptrdiff_t>(driven, 1));
}

// The torque of one wheel that is left to it in a bend.
float TorqueInBend(const VehicleControl& car, const WheelCollider& wheel)
{
    const RigidBody& body = *car.myRigidbody;
    const float pull = std::abs(body.AngularVelocity().y) * glm::length(body.Velocity());
    if (pull < EasyBend) return std::numeric_limits<float>::max();
    return TorqueFor(GainInBend / Clamp01((pull - EasyBend) / (TightBend - EasyBend)), car, wheel);
}

// On a wall or a step, with all driven wheels in the air. The others then pull, else nobody would get it down again.
bool HangsUp(const VehicleControl& car)
{
    constexpr float Slow = 5;
    WheelHit hit;
    return car.speed < Slow && std::ranges::none_of(car.wheels, [&](const auto& wheel) {
               return wheel.drive && wheel.collider->GetGroundHit(hit);
           });
}

}

void VehicleControl::MeasureSpeed()
{
    speed = ShownSpeed(glm::length(myRigidbody->Velocity()));
    if (speed < lastSpeed - HardStop && slip < HighestSlip) slip = lastSpeed * SlipOfCrash;
    lastSpeed = speed;
    slip2 = MoveToward(slip2, 0, SlipStepOfHit);
}

void VehicleControl::Brake(WheelComponent& wheel)
{
    WheelCollider& collider = *wheel.collider;
    if (accel < 0 || (brake && wheel.isRear))
    {
        slip = accel > 0 ? Lerp(slip, SlipHandbrake, accel * SlipStepHandbrake)
                         : Lerp(slip, SlipBraking, speed > Standing ? SlipStepBraking : SlipStep);
        wantedRPM = 0;
        collider.brakeTorque = carSetting.brakePower * (accel < 0 ? -accel : 1);
        wheel.rotation = w_rotate;
    }
    else if (!brake)
    {
        const float rolling = speed > FastRoll ? std::abs(steer) + 1 : speed > 0 ? SlipRolling : SlipAtRest;
        slip = Lerp(slip, rolling, SlipStep);
        collider.brakeTorque = accel == 0 || NeutralGear ? carSetting.rollingBrake : 0;
        w_rotate = wheel.rotation;
    }
    // On a slippery road a tyre answers as on a dry one, but comes to its limit sooner.
    const float road = RoadGrip::Current(), grip = carSetting.stiffness / (slip + slip2) * road;
    collider.forwardFriction = {
        .extremumSlip = BestForwardSlide * road, .asymptoteValue = GripBeyond, .stiffness = grip};
    collider.sidewaysFriction = {
        .extremumSlip = (std::abs(steer) + BestSidewaysSlide) * road, .asymptoteValue = GripBeyond, .stiffness = grip};
}

// More torque for as long as the reserve lasts.
void VehicleControl::ShiftWithPower()
{
    constexpr float Slowest = 50;           // as the speedometer shows it
    constexpr float MostSteering = 0.2f;    // part of the full lock
    constexpr float Full = 100, Ready = 20; // of the reserve; below the latter it first has to come back
    constexpr float Use = 10, Return = 5;   // of it in a second, for each wheel
    constexpr float UsualPower = 120;       // a car of this one has the shiftPower; others gain as much in proportion
    constexpr float Flames = 50;            // particles a second
    constexpr float FlamesFollow = 10;      // parts of the way in a second
    const bool isShifting = shift && currentGear >= 2 && speed > Slowest && shifmotor && std::abs(steer) < MostSteering;
    if (isShifting)
    {
        if (powerShift == 0) shifmotor = false;
        powerShift = MoveToward(powerShift, 0, time::Delta() * Use);
    }
    else
    {
        if (powerShift > Ready) shifmotor = true;
        powerShift = MoveToward(powerShift, Full, time::Delta() * Return);
    }
    const bool hasMore = isShifting && powerShift > 0;
    curTorque = carSetting.carPower * (hasMore ? carSetting.shiftPower / UsualPower : 1);
    if (carParticles.shiftParticle1 && carParticles.shiftParticle2)
        for (auto* flame : {&carParticles.shiftParticle1, &carParticles.shiftParticle2})
            (*flame)->rate = Lerp((*flame)->rate, hasMore ? Flames : 0, time::Delta() * FlamesFollow);
}

void VehicleControl::ShowWheel(WheelComponent& wheel)
{
    const WheelCollider& collider = *wheel.collider;
    wheel.rotation = Repeat(wheel.rotation + time::Delta() * collider.Rpm() * 360 / 60, 360);
    wheel.rotation2 = Lerp(wheel.rotation2, collider.steerAngle, ModelSteerStep);
    wheel.wheel->SetLocalAngles({wheel.rotation, wheel.rotation2, 0});

    Vector3 place = wheel.wheel->LocalPosition();
    WheelHit hit;
    if (collider.GetGroundHit(hit))
    {
        WhirlUpDust(wheel, hit);
        const float height = glm::dot(wheel.wheel->Position() - hit.point, Owner().Up()) / Owner().Scale().x;
        place.y = Clamp(place.y - (height - collider.radius), LowestWheel, wheel.startPos.y);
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
    if (!wheel.drive && !HangsUp(*this))
        collider.motorTorque = 0;
    else
    {
        // An engine that pulled against the brake would still push forwards after the shift into reverse.
        if (std::abs(collider.Rpm()) > std::abs(wantedRPM) || brake || accel <= 0 || NeutralGear)
            collider.motorTorque = 0;
        else if (pedals > 0 && accelFwd == 0)
            collider.motorTorque *= TorqueLetGo;
        else if (speed < limit)
        {
            const float torque =
                curTorque * carSetting.gears[currentGear] * efficiency + collider.motorTorque * TorqueKept;
            const float gain = GainOnSlowStreet * std::max(1.0f, speed / SlowStreet);
            float most =
                std::min({Traction(collider), TorqueInBend(*this, collider), TorqueFor(gain, *this, collider)});
            if (currentGear == 0) most = std::min(most, TorqueFor(GainInReverse * accel, *this, collider));
            collider.motorTorque = Clamp(torque, -most, most);
        }
        else
        {
            collider.motorTorque = 0;
            collider.brakeTorque = AtLimitBrake * Clamp01((speed - limit) / LimitReach);
        }
    }
    const float angle = steer * wheel.maxSteer;
    collider.steerAngle =
        brake || slip2 > LooseSteering ? Lerp(collider.steerAngle, angle, EasedSteering) : angle * LockShare();
}

// Fast cars steer less: from a speed of as many units as the full lock has degrees on.
float VehicleControl::LockShare() const
{
    return 1 / Clamp(speed / carSetting.maxSteerAngle, 1.0f, carSetting.maxSteerAngle);
}

// ---- other cars

void VehicleControl::OnCollisionEnter(const Collision& collision)
{
    if (const auto level = LevelController::Instance()) level->ignoredRule = false;
    auto* other = collision.OtherObject().GetInParents<VehicleControl>();
    if (!other) return;
    other->slip2 = std::min(glm::length(collision.relativeVelocity), HighestSlip);
    // Neither rolls over the other nor flies up.
    myRigidbody->SetAngularVelocity(myRigidbody->AngularVelocity() * Vector3(-0.5f, 0.5f, -0.5f));
    myRigidbody->SetVelocity(myRigidbody->Velocity() * Vector3(1, 0.5f, 1));
}

void VehicleControl::OnCollisionStay(const Collision& collision)
{
    if (auto* other = collision.OtherObject().GetInParents<VehicleControl>()) other->slip2 = SlipOfTouch;
}
