#include "rules/goals/goal_bay.h"

#include "city/on_road.h"
#include "city/road_graph.h"
#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "rules/goals/main_parker.h"
#include "rules/player_car.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/drive/level_controller.h"

static constexpr float MostAlong = 0.9f; // metres, from the middle of a car that stands well to the bay's

bool GoalBay::FitTo(float car)
{
    constexpr float Spare = 0.85f; // metres that it leaves to the usual car
    Object* ground = goal.Owner().Find("Ground");
    auto* mark = ground ? ground->Get<Canvas>() : nullptr;
    const float length = car + Spare;
    if (!goal.eitherWay || !mark || length <= 2 * half) return false;
    if (auto* road = goal.Get<OnRoad>(); road && length > city::Bay::Length) road->TakeNextBay();
    half = length / 2;
    constexpr float Fine = 100; // of its units for a metre
    mark->size.y = length * Fine;
    return true;
}

void GoalBay::Judge()
{
    const Object* car = PlayerCar();
    if (!car || !IsIn(*car)) return;
    if (goal.reverseDirection && !IsInReverse(*car))
        goal.Ask(Notice::Of("Rules.ParkInReverse"),
                 [this](const Object& car) { return goal.checks > 0 && !IsInReverse(car); });
    else if (goal.rests > MainParker::Turning && goal.IsStraight(*car))
        goal.Report();
    else if (goal.rests > MainParker::Turning && !goal.hasAsked)
        goal.Ask(OutAgain(goal.CrookedMessage));
}

// With its middle near the bay's. While the parking assistant has the car, it is still on its way there.
bool GoalBay::IsIn(const Object& car) const
{
    constexpr float Arrived = 0.6f; // metres
    const float most = LevelController::Instance()->myCar->activeControl ? MostAlong : Arrived;
    const Vector3 place = car.Position();
    return goal.checks >= goal.zones &&
           (goal.zones < 2 || (std::abs(goal.Owner().ToLocal(place).x) < most && goal.IsInLine(place)));
}

void GoalBay::Guide()
{
    AskOnceWayOutIsFree();
    AskAllTheWayIn();
}

// A driver who thinks that he has parked waits for something to happen.
void GoalBay::AskAllTheWayIn()
{
    constexpr float Waits = 1.5f; // seconds
    const bool hasWaited = goal.rests >= Waits && goal.rests - time::Delta() < Waits;
    const Object* car = PlayerCar();
    if (!hasWaited || IsIn(*car) || !LevelController::Instance()->myCar->activeControl) return;
    if (HasPassed(*car))
        goal.Ask(OutAgain(LocalisableText::CreateLocalised("Rules.Park.Behind")),
                 [this](const Object& car) { return goal.IsRightBehind(car); });
    else if (!Touches(*car))
        return;
    else
        goal.Ask(goal.IsStraight(*car) ? WayIn(*car) : OutAgain(goal.CrookedMessage),
                 [this](const Object& car) { return Touches(car); });
    goal.hasAsked = false; // for what else is to be said there
}

// Then he hears what he has to do there.
void GoalBay::AskOnceWayOutIsFree()
{
    const Object* car = PlayerCar();
    if (!isWayOutTaken || (car && CityDrivers::Get().HasCarBehind(*car))) return;
    isWayOutTaken = goal.hasAsked = false;
    goal.rests = std::min(goal.rests, MainParker::Turning);
}

// With a corner, or with its middle.
bool GoalBay::Touches(const Object& car) const
{
    constexpr float Width = 1.25f; // metres of the bay, half of them; its length is along its right axis
    constexpr Vector3 Parts[] = {{0, 0, 0}, {-0.8f, 0, 2}, {0.8f, 0, 2}, {-0.8f, 0, -2}, {0.8f, 0, -2}};
    return std::ranges::any_of(Parts, [&](Vector3 part) {
        const Vector3 place = goal.Owner().ToLocal(car.ToWorld(part));
        return std::abs(place.x) < half && std::abs(place.z) < Width;
    });
}

// Into the street behind a bay at its side, or half into it. A car that has to back in between two others begins beside the front one.
bool GoalBay::HasPassed(const Object& car) const
{
    constexpr float Beyond = 1.4f, BesideFront = 10; // metres
    const float least = half + Beyond + (goal.IsTight() ? BesideFront : 0);
    return (goal.eitherWay || goal.IsTight()) && goal.IsStraight(car) && goal.IsRightBehind(car) &&
           car.ToLocal(goal.Owner().Position()).z < -least;
}

// As the driver sees it. Straight on is only right where it leads into the middle. Whoever is too far ahead backs up first.
Notice GoalBay::WayIn(const Object& car)
{
    const Vector3 spot = car.ToLocal(goal.Owner().Position());
    const bool isBehind = spot.z < -std::max(std::abs(spot.x), MostAlong);
    const auto text = [](const char* way) {
        return LocalisableText::CreateLocalised(std::string("Rules.Park.") + way);
    };
    if (!isBehind && (std::abs(spot.x) > goal.MostAside() || std::abs(spot.z) < MostAlong))
        return OutAgain(text(spot.x > 0 ? "Right" : "Left"));
    return spot.z > 0 ? Notice::Of(text("Forward")) : OutAgain(text("Back"));
}

// Where little room is, the way out may lead forwards. Nobody is sent into a car behind him.
Notice GoalBay::OutAgain(const LocalisableText& text)
{
    isWayOutTaken = goal.eitherWay && CityDrivers::Get().HasCarBehind(*PlayerCar());
    if (isWayOutTaken) return Notice::Of("Rules.BackUp.Wait").While(&goal, [this] { return isWayOutTaken; });
    return goal.eitherWay ? goal.BackUp(text) : Notice::Of(text);
}

// The bay's own axis lies across it.
bool GoalBay::IsInReverse(const Object& car) const
{
    const float difference = Repeat(car.Angles().y - goal.Owner().Angles().y, 360);
    return difference > 60 && difference < 120;
}

bool GoalBay::HasWheelOutside() const
{
    constexpr float HalfWidth = 1.3f; // metres of a bay, and a little
    constexpr Vector3 Wheels[] = {{-0.85f, 0, 1.4f}, {0.85f, 0, 1.4f}, {-0.85f, 0, -1.4f}, {0.85f, 0, -1.4f}};
    const Object* car = goal.eitherWay ? PlayerCar() : nullptr;
    return car && std::ranges::any_of(Wheels, [&](Vector3 wheel) {
               return std::abs(goal.Owner().ToLocal(car->ToWorld(wheel)).z) > HalfWidth;
           });
}
