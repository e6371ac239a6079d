#include "debug/level_tests.h"

#include "engine/app/app.h"
#include "engine/core/assets.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/runtime.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "rules/goals/main_parker.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(CarLevelTest)
SCENE_FIELDS(ShowCarStats, label)
SCENE_NEEDS(ShowCarStats, label)

namespace
{

std::vector<MainParker*> Goals()
{
    std::vector<MainParker*> goals = FindComponents<MainParker>(true);
    std::ranges::sort(goals, {}, &MainParker::myParkingNumber);
    return goals;
}

VehicleControl* Car()
{
    const auto level = LevelController::Instance();
    return level ? level->myCar.Get() : nullptr;
}

void LayToolsOverLevel()
{
    if (const auto* tools = resources::Load<Object>("Debug/LevelTools")) Instantiate(*tools);
}
BEFORE_FIRST_SCENE([] {
    if (app::IsDevelopmentEditor()) LevelController::levelBegan.Add(nullptr, &LayToolsOverLevel);
})

std::optional<float> Height(const Object& object)
{
    const auto ground = physics::Raycast({object.Position() + Vector3(0, 0.5f, 0), -Up});
    return ground ? std::optional(ground->distance - 0.5f) : std::nullopt;
}

}

void CarLevelTest::OnFrame()
{
    if (input::WasKeyPressed("0")) Measure();
    if (input::WasKeyPressed("1")) GoToNext();
    if (input::WasKeyPressed("L")) CheckGoals();
}

void CarLevelTest::Measure()
{
    const VehicleControl* car = Car();
    const auto height = car ? Height(car->Owner()) : std::nullopt;
    if (!height) return;
    playerOffset = *height;
    Answer(fmt::format("the car's middle is {:.2f} m above the ground", playerOffset));
}

void CarLevelTest::CheckGoals() const
{
    for (const MainParker* goal : Goals())
        if (const auto height = Height(goal->Owner()); !height || std::abs(*height) > 1)
            log::Warning("goal {} has no ground below it", goal->myParkingNumber);
        else
            Answer(fmt::format("goal {} stands {:.2f} m above the ground", goal->myParkingNumber, *height));
}

void CarLevelTest::GoToNext()
{
    VehicleControl* car = Car();
    const std::vector<MainParker*> goals = Goals();
    if (!car || goals.empty()) return;
    Object& goal = goals[static_cast<size_t>(counter++) % goals.size()]->Owner();
    car->Owner().SetPosition(goal.Position() + Vector3(0, playerOffset, 0));
    car->Owner().SetRotation(goal.Rotation());
}

void ShowCarStats::OnFrame()
{
    const VehicleControl* car = Car();
    label->SetText(car ? fmt::format("Gear: {}  RPM: {:.0f}", car->currentGear, car->motorRPM) : "");
}
