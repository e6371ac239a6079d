#include "vehicle/controls/steering_arrows.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/physics.h"
#include "engine/ui/control.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(SteeringArrows, left, right, steered)
SCENE_NEEDS(SteeringArrows, left, right)

namespace
{

// Metres per second squared to the side: in town, and on fast roads, whose bends need it.
constexpr float Comfortable = 6, Sporty = 8;
constexpr float TownSpeed = 50, FastSpeed = 70; // on the speedometer

constexpr float BesideKerb = 0.3f; // part of it that is left

// Seconds from straight ahead to there. A short press turns a slow car and a fast one by about as much.
float TurnTime(float speed)
{
    constexpr float Slow = 20, Fast = 40; // on the speedometer
    return Lerp(0.6f, 0.25f, (speed - Slow) / (Fast - Slow));
}

// Whether the front wheel on that side is about to climb the pavement.
bool IsKerbNear(const VehicleControl& car, int side)
{
    constexpr float Room = 0.7f;                    // metres from the middle of the wheel
    constexpr float Lowest = 0.05f, Highest = 0.4f; // above the street: what is higher is a wall
    WheelHit street;
    const auto& wheel = car.wheels[side > 0 ? 0 : 1];
    if (car.Backward || !wheel.collider || !wheel.collider->GetGroundHit(street)) return false;
    const Vector3 across = car.Owner().Right(); // tilted, where a wheel is on the kerb already
    const Vector3 along = Normalized(across - street.normal * glm::dot(across, street.normal));
    const Vector3 beside = street.point + along * (static_cast<float>(side) * Room);
    return physics::Raycast({beside + Up * Highest, -Up}, Highest - Lowest).has_value();
}

}

float SteeringArrows::MostSteer(const VehicleControl& car)
{
    return car.SteerFor(Lerp(Comfortable, Sporty, (car.speed - TownSpeed) / (FastSpeed - TownSpeed)));
}

void SteeringArrows::OnFrame()
{
    const int direction = (right && right->IsPointerDown()) - (left && left->IsPointerDown());
    const float held = direction * amount > 0 ? std::abs(amount) : 0; // the other way begins from the middle
    const auto level = LevelController::Instance();
    const VehicleControl* car = level ? level->myCar.Get() : nullptr;
    float most = car ? MostSteer(*car) : 1;
    // Keys know only all or nothing, which takes newcomers over the inner kerb of every corner.
    if (direction != 0 && car && IsKerbNear(*car, direction)) most *= BesideKerb;
    const float pace = car ? car->steerPace / TurnTime(car->speed) : 1 / TurnTime(0);
    const float now = direction * std::min(held + most * pace * time::Delta(), most);
    if (now != std::exchange(amount, now)) steered(now);
}
