#include "rules/goals/missed_goal.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "guidance/dynamic_arrow_controller.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/controls/way_back.h"
#include "vehicle/drive/led_way.h"
#include "vehicle/drive/parking_goal.h"

SCENE_FIELDS(MissedGoal)

static constexpr float Reads = 5; // seconds, what he has just done wrong

void MissedGoal::OnCreate() { DynamicArrowController::PathFound.Add(this, &MissedGoal::Tell); }

// Not where it stands across the road, before a house.
bool MissedGoal::SeesArrows()
{
    constexpr size_t First = 8; // points
    const Object* car = PlayerCar();
    return !car ||
           std::ranges::any_of(ledWay.begin(), ledWay.begin() + std::min(First, ledWay.size()), [&](Vector3 point) {
               return glm::dot(Normalized(point - car->Position()), car->Forward()) > 0.6f;
           });
}

Routine MissedGoal::TellLater()
{
    co_await Until([] { return !judge::HasErred(Reads); });
    isWaiting = false;
    Tell();
}

void MissedGoal::Tell()
{
    constexpr float Missed = 60; // metres; a change of lanes is a little longer
    constexpr float Beside = 20; // metres from the road
    const auto level = LevelController::Instance();
    if (DynamicArrowController::Detour < Missed || !level || level->currentParkingspot.Get() != &Owner()) return;
    constexpr double Again = 20; // seconds, in which whoever was put back is on the same way again
    if (time::Now() - level->putBackAt < Again) return;
    if (judge::HasErred(Reads))
    {
        if (!std::exchange(isWaiting, true)) StartRoutine(TellLater());
        return;
    }
    const auto* place = Get<ParkingGoal>();
    if (place && PlayerCar() && place->MayBackUp(*PlayerCar())) return;
    // In some lessons the arrows are wrong, and lead elsewhere.
    if (ledWay.empty() || glm::distance(ledWay.back(), Owner().Position()) > Beside) return;
    if (SeesArrows()) return judge::Instruct(Mood::Calm, level->UntilNextGoal(Notice::Of("Rules.Missed")));
    const Notice behind = WithWayBack(LocalisableText::CreateLocalised("Rules.Missed.Behind"));
    judge::Instruct(Mood::Calm, level->UntilNextGoal(behind).While(this, [] { return !SeesArrows(); }));
}
