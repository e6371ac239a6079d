#include "rules/zones/one_way.h"

#include "city/road_graph.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/driving/custom_player_controller.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(OneWay, isTrigger, instantGameOver, isTurnRestriction, myTurnDetector, isCentralLane, isDoNotPass,
             isNoUTurn, isTurnOnlyLane, isCenterOnlyLane, keepRight, isStopSign, isNoLeftTurnAcrossTracks,
             isDontDriveonTracks, isTrafficSignal, overtakeMessage, bikeLaneMessage, roadsignMessage, rule,
             OnBreakingSignal)
SCENE_FIELDS(LaneBeside, passed)
SCENE_FIELDS(NoHonking, at, reach, rule, message)
SCENE_NEEDS(NoHonking, at)
SCENE_FIELDS(TurnRestriction, isExitArea, oneWay)

namespace
{

// On purpose.
bool BacksUp()
{
    const auto level = LevelController::Instance();
    return level && level->myCar && (level->myCar->accelBack < 0 || level->myCar->reverseGearActive);
}

// The flag there is still to be stopped at: whoever has passed it may let the car roll back to it.
bool IsAwaited(const Object& zone)
{
    constexpr float Near = 15; // metres
    const auto level = LevelController::Instance();
    const Object* goal = level ? level->currentParkingspot.Get() : nullptr;
    return goal && glm::distance(goal->Position(), zone.Position()) < Near;
}

}

// That of the entry.
OneWay* OneWay::Zone() { return Owner().Parent() ? Owner().Parent()->Get<OneWay>() : nullptr; }

void OneWay::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    if (isTrigger)
    {
        OneWay* zone = Zone();
        const bool passes = zone && zone->isDoNotPass && ComesForward(zone->Owner()); // out of the lane beside it
        if (zone && !passes) zone->isTriggered = true;
        return;
    }
    if (rule == judge::Rule::RollingBack && (BacksUp() || ComesForward(Owner()) || IsAwaited(Owner()))) return;
    if (rule == judge::Rule::NoEntry && BacksUp()) return; // out of the corner of it, say
    const bool leaves = isStopSign && glm::dot(CarOf(other)->Owner().Forward(), Owner().Forward()) < 0;
    if (isTriggered || rewarded || leaves) return; // the line is for cars that come to the junction
    rewarded = !isTurnRestriction;
    if (!LevelController::Instance() || (isTurnRestriction && !(myTurnDetector && myTurnDetector->isActive))) return;
    constexpr float Slow = 20; // as the speedometer shows it
    if (rule == judge::Rule::Stop && CarOf(other)->speed < Slow)
        StartRoutine(SeeWhetherItStops(*CarOf(other)));
    else
        Damage();
}

// A metre or two behind the line, which the car itself hides from its driver. That is said, and costs nothing.
Routine OneWay::SeeWhetherItStops(Ref<VehicleControl> car)
{
    constexpr float Late = 1.5f, Still = 2; // metres; as the speedometer shows it
    const Vector3 line = car->Owner().Position();
    while (car && car->speed > Still && glm::distance(car->Owner().Position(), line) < Late) co_await NextFrame();
    if (!car) co_return;
    if (car->speed > Still)
    {
        Damage();
        co_return;
    }
    judge::Warn(Notice::Of("Rules.StopSign.Late"));
    if (Owner().Parent()) Owner().Parent()->SetActive(false);
}

// Of the entry: whoever rolls back a little from the end of his street is still in it.
void OneWay::OnTriggerExit(Collider& other)
{
    if (OneWay* zone = isTrigger && IsPlayerCar(other) ? Zone() : nullptr) zone->isTriggered = false;
}

void OneWay::Damage()
{
    if (!judge::IsFreeDrive()) Blame();
    instantGameOver ? judge::LoseAtOnce() : judge::LoseIfHealthIsGone();
    if (auto* health = PlayerCar() ? PlayerCar()->Get<CustomPlayerController>() : nullptr) health->noDamage = true;
}

void OneWay::Blame()
{
    using judge::Rule;
    const auto text = [](const char* key) { return LocalisableText::CreateLocalised(key); };
    const struct
    {
        bool applies;
        Rule broken;
        LocalisableText reason;
        bool endsSign = false; // with its line
    } reasons[] = {{isCentralLane, Rule::Lane, text("Rules.CentralLane")},
                   {isTurnRestriction, Rule::NoTurn, text("Rules.TurnRestriction")},
                   {isDoNotPass, Rule::NoPassing, overtakeMessage},
                   {isNoUTurn, Rule::NoTurn, text("Rules.UTurn")},
                   {isTurnOnlyLane, Rule::Lane, text("Rules.TurnLane")},
                   {isCenterOnlyLane, Rule::Lane, text("Rules.CenterLaneOnly")},
                   {keepRight, Rule::WrongSide, text("Rules.KeepRight")},
                   {!isStopSign, rule, bikeLaneMessage},
                   {isNoLeftTurnAcrossTracks, Rule::NoTurn, text("Rules.Tracks.LeftTurn")},
                   {isDontDriveonTracks, Rule::Lane, text("Rules.Tracks.DontDrive")},
                   {isTrafficSignal, Rule::Lights, text("Rules.Signal.Broken"), true},
                   {true, rule, roadsignMessage, true}};

    OnBreakingSignal();
    const auto& first = *std::ranges::find_if(reasons, [](const auto& one) { return one.applies; });
    judge::Blame(first.broken, Notice::Of(first.reason), &Owner());
    if (first.endsSign && Owner().Parent()) Owner().Parent()->SetActive(false);
}

void LaneBeside::OnFixedStep()
{
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const Object *car = PlayerCar(), *situation = Owner().Parent();
    if (!roads || !car || !situation) return;
    const int lane = roads->NearestLane(car->Position(), car->Forward()).lane;
    const int closed = roads->NearestLane(situation->Position(), situation->Forward()).lane;
    if (lane == city::None || closed == city::None) return;
    const VehicleControl& blinkers = *LevelController::Instance()->myCar;
    wasBehind |= lane == closed;
    hasSignalledLeft |= blinkers.isLeftBlinkerOn;
    hasSignalledRight |= blinkers.isRightBlinkerOn;
    Get<OneWay>()->isTriggered = (roads->lanes[closed].left == lane && (hasSignalledLeft || !wasBehind)) ||
                                 (roads->lanes[closed].right == lane && (hasSignalledRight || !wasBehind));
}

void LaneBeside::OnTriggerEnter(Collider& other)
{
    if (IsPlayerCar(other) && Get<OneWay>()->isTriggered) passed();
}

void NoHonking::OnStart()
{
    const Object* car = PlayerCar();
    if (auto* rig = car ? car->Get<Cars>() : nullptr) rig->honked.Add(this, &NoHonking::Hear);
}

void NoHonking::Hear()
{
    if (hasJudged || !Owner().IsActive() || !at->IsActive()) return;
    const Vector3 from = at->ToLocal(PlayerCar()->Position());
    if (from.z > 0 || glm::length(from) > reach) return;
    hasJudged = true;
    judge::Blame(rule, Notice::Of(message), &Owner());
    judge::LoseIfHealthIsGone();
}

void TurnRestriction::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    isActive = true;
    if (oneWay) oneWay->SetActive(true);
}

void TurnRestriction::OnTriggerExit(Collider& other)
{
    if (!IsPlayerCar(other) || !isExitArea || !Owner().Parent()) return;
    if (auto* detector = Owner().Parent()->Get<TurnRestriction>()) detector->isActive = false;
}
