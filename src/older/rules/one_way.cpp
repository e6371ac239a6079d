#include "older/rules/one_way.h"

#include "core/state/progress.h"
#include "rules/player_car.h"

SCENE_FIELDS(OneWay, isTrigger, instantGameOver, isTurnRestriction, myTurnDetector, isCentralLane, isDoNotPass,
             isNoUTurn, isTurnOnlyLane, isCenterOnlyLane, keepRight, isStopSign, isNoLeftTurnAcrossTracks,
             isDontDriveonTracks, isTrafficSignal, overtakeMessage, bikeLaneMessage, roadsignMessage, OnBreakingSignal)

OneWay* OneWay::Zone() const { return Owner().Parent() ? Owner().Parent()->Get<OneWay>() : nullptr; }

void OneWay::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    if (isTrigger)
    {
        if (OneWay* zone = Zone()) zone->isTriggered = true;
        return;
    }
    if (isTriggered || rewarded) return;
    rewarded = !isTurnRestriction;
    if (LevelController::Instance() && (!isTurnRestriction || (myTurnDetector && myTurnDetector->isActive))) Break();
}

void OneWay::OnTriggerExit(Collider& other)
{
    if (OneWay* zone = isTrigger && IsPlayerCar(other) ? Zone() : nullptr) zone->isTriggered = false;
}

void OneWay::Break()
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

    const auto& first = *std::ranges::find_if(reasons, [](const auto& one) { return one.applies; });
    rule = first.broken;
    message = first.reason;
    if (!drive::IsFree()) OnBreakingSignal();
    KeepOut::Break();
    if (instantGameOver) judge::LoseAtOnce();
    if (first.endsSign && !drive::IsFree() && Owner().Parent()) Owner().Parent()->SetActive(false);
}
