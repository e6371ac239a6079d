#include "rules/zones/stop_signs.h"

#include "city/road_graph.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "rules/player_car.h"

SCENE_FIELDS(StopSign, isStopper, isYieldStopSign, StopSpeed, YieldSpeed, stopSignMessage, yieldMessage, myChild)
SCENE_OPERATIONS(StopSign, Reward, ComeBack)
SCENE_FIELDS(CorrectEntryForStop, myStop)
SCENE_NEEDS(CorrectEntryForStop, myStop)
SCENE_FIELDS(StoppedEarly, line, reason)
SCENE_NEEDS(StoppedEarly, line)
SCENE_FIELDS(StopSign1, isStopper, isYieldStopSign, instantGameOver, disableAfterStop)
SCENE_FIELDS(SignManager, stopCollider)

namespace
{
// With at least half of it; where no city is, it always is.
bool IsInItsLane(const Object& car)
{
    const auto* roads = city::RoadGraph::Current();
    const city::LanePlace own = roads ? roads->NearestLane(car.Position(), car.Forward()) : city::LanePlace();
    return !own || own.apart < roads->lanes[own.lane].width / 2;
}
}

// The line outlives the approach zone, and goes with the whole sign.
void StopSign::OnStart()
{
    if (myChild) myChild->SetParent(Owner().Parent());
}

void StopSign::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || isStopper) return;
    playerCar = CarOf(other);
    const auto level = LevelController::Instance();
    beginsHere = level && level->currentGameState == AllGameStates::WAITING;
}

void StopSign::OnTriggerStay(Collider& other)
{
    if (!IsPlayerCar(other) || !playerCar) return;
    if (glm::dot(playerCar->Owner().Forward(), Owner().Forward()) < 0) return; // it is for those who come out
    if (playerCar->speed <= (isYieldStopSign ? YieldSpeed : StopSpeed))
    {
        carStopped = true;
        if (myChild) myChild->SetActive(false);
    }
    // Until the car drives over the line nobody has been let go first.
    const Vector3 beyond = playerCar->Owner().Position() - Owner().Position();
    const bool isDone = carStopped && (!isYieldStopSign || glm::dot(beyond, Owner().Forward()) > 0);
    if (isDone && !rewarded && !collidedWithWrongSide && !beginsHere && IsInItsLane(playerCar->Owner())) Finish();
}

void StopSign::OnTriggerExit(Collider& other)
{
    if (!IsPlayerCar(other) || isStopper) return;
    playerCar = {};
    carStopped = collidedWithWrongSide = false;
    if (myChild) myChild->SetActive(true);
}

void StopSign::Finish()
{
    constexpr float Through = 1.5f; // seconds, until one sees whether somebody had to brake for the car
    rewarded = true;
    isYieldStopSign ? CallLater("Reward", Through) : Reward();
    Object* sign = Owner().Parent();
    (isYieldStopSign || !sign ? Owner() : *sign).SetActive(false);
    constexpr float Rest = 60; // seconds, where one comes by again and again
    if (drive::IsFree()) CallLater("ComeBack", Rest);
}

void StopSign::Reward()
{
    judge::Reward(KRVGameConstants::RoadSignsCoinsReward, KRVGameConstants::RoadSignsPoints, Notice::Of(Praise()));
}

void StopSign::ComeBack()
{
    playerCar = {};
    rewarded = carStopped = collidedWithWrongSide = false;
    Object* sign = Owner().Parent();
    (isYieldStopSign || !sign ? Owner() : *sign).SetActive(true);
    if (myChild) myChild->SetActive(true);
}

LocalisableText StopSign::Praise() const
{
    if (isYieldStopSign) return yieldMessage;
    const auto* line = myChild ? myChild->Get<KeepOut>() : nullptr;
    return line && line->IsAtLight() ? LocalisableText::CreateLocalised("Rules.Signal.Followed") : stopSignMessage;
}

void CorrectEntryForStop::OnTriggerEnter(Collider& other)
{
    if (IsPlayerCar(other)) myStop->collidedWithWrongSide = true;
}

// Whoever has broken it comes again.
void StoppedEarly::OnStart()
{
    line->broken.Add(this, [this, own = line->message] { line->message = own; });
}

void StoppedEarly::OnTriggerStay(Collider& other)
{
    constexpr float Still = 1; // as the speedometer shows it
    const auto level = LevelController::Instance();
    if (!IsPlayerCar(other) || !level || level->currentGameState == AllGameStates::WAITING) return;
    const bool stands = CarOf(other)->speed <= Still;
    hasDriven |= !stands;
    if (stands && hasDriven) line->message = reason;
}

void StoppedEarly::OnTriggerExit(Collider& other)
{
    if (IsPlayerCar(other)) hasDriven = false;
}

void StopSign1::OnStart()
{
    if (!isStopper && !Owner().Children().empty()) myChild = Owner().Children().front();
}

void StopSign1::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    if (isStopper)
        CrossLine();
    else
        playerCar = CarOf(other);
}

void StopSign1::OnTriggerStay(Collider& other)
{
    constexpr float StopSpeed = 1, YieldSpeed = 20; // as the speedometer shows them
    if (!IsPlayerCar(other) || !playerCar || playerCar->speed > (isYieldStopSign ? YieldSpeed : StopSpeed)) return;
    carStopped = true;
    if (myChild) myChild->SetActive(false);
}

void StopSign1::OnTriggerExit(Collider& other)
{
    if (!IsPlayerCar(other) || isStopper) return;
    playerCar = {};
    carStopped = false;
    if (!myChild) return;
    myChild->SetActive(true);
    if (auto* line = myChild->Get<StopSign1>()) line->carStopped = false;
}

void StopSign1::CrossLine()
{
    if (carStopped || !LevelController::Instance() || !ComesForward(Owner())) return;
    instantGameOver ? judge::LoseAtOnce() : judge::LoseIfHealthIsGone();
    carStopped = true;
    if (disableAfterStop) Owner().SetActive(false);
}
