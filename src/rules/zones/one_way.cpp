#include "rules/zones/one_way.h"

#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/driving/custom_player_controller.h"

SCENE_FIELDS(OneWay, isTrigger, instantGameOver, isTurnRestriction, myTurnDetector, isCentralLane, isDoNotPass,
             isNoUTurn, isTurnOnlyLane, isCenterOnlyLane, keepRight, isStopSign, isNoLeftTurnAcrossTracks,
             isDontDriveonTracks, isTrafficSignal, overtakeMessage, bikeLaneMessage, roadsignMessage, OnBreakingSignal)
SCENE_FIELDS(TurnRestriction, isExitArea, oneWay)

// The zone itself, or that of the entry.
OneWay* OneWay::Zone()
{
    if (!isTrigger) return this;
    return Owner().Parent() ? Owner().Parent()->Get<OneWay>() : nullptr;
}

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
    if (!LevelController::Instance() || (isTurnRestriction && !(myTurnDetector && myTurnDetector->isActive))) return;
    Damage();
    if (auto* health = PlayerCar() ? PlayerCar()->Get<CustomPlayerController>() : nullptr) health->noDamage = true;
}

void OneWay::OnTriggerExit(Collider& other)
{
    OneWay* zone = Zone();
    if (IsPlayerCar(other) && zone) zone->isTriggered = false;
}

void OneWay::Damage()
{
    if (!judge::IsFreeDrive()) Blame();
    if (instantGameOver) judge::TakeAllHealth();
    judge::LoseIfHealthIsGone();
}

void OneWay::Blame()
{
    const auto rule = [](const char* key) { return LocalisableText::CreateLocalised(key); };
    const struct
    {
        bool applies;
        LocalisableText reason;
        bool endsSign = false; // with its line
    } reasons[] = {{isCentralLane, rule("Rules.CentralLane")},
                   {isTurnRestriction, rule("Rules.TurnRestriction")},
                   {isDoNotPass, overtakeMessage},
                   {isNoUTurn, rule("Rules.UTurn")},
                   {isTurnOnlyLane, rule("Rules.TurnLane")},
                   {isCenterOnlyLane, rule("Rules.CenterLaneOnly")},
                   {keepRight, rule("Rules.KeepRight")},
                   {!isStopSign, bikeLaneMessage},
                   {isNoLeftTurnAcrossTracks, rule("Rules.Tracks.LeftTurn")},
                   {isDontDriveonTracks, rule("Rules.Tracks.DontDrive")},
                   {isTrafficSignal, rule("Rules.Signal.Broken"), true},
                   {true, roadsignMessage, true}};

    OnBreakingSignal();
    const auto& first = *std::ranges::find_if(reasons, [](const auto& one) { return one.applies; });
    judge::CountBrokenRule(*this);
    judge::Say(0, Notice::Of(first.reason));
    if (first.endsSign && Owner().Parent()) Owner().Parent()->SetActive(false);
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
