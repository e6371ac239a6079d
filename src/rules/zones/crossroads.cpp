#include "rules/zones/crossroads.h"

#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "rules/instructor/patience.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "rules/zones/signalling.h"
#include "vehicle/drive/driving_hud.h"

SCENE_FIELDS(BlinkerReward)
SCENE_FIELDS(TurnSubColliders, leftSide, rightSide, straightSide, reason, reason2)

namespace
{
void ForgetJudgement() { Signalling::judgedAt = -1000; }
BEFORE_FIRST_SCENE(ForgetJudgement)
}

void BlinkerReward::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || myCar) return;
    const Ref<VehicleControl> car = CarOf(other);
    if (car && BacksUp(*car)) return; // a turn is put right
    myCar = car;
    const bool signals = myCar && (myCar->isLeftBlinkerOn || myCar->isRightBlinkerOn);
    const bool hasToSignal = myCar && !Signalling::EntersRoundabout(myCar->Owner());
    const auto hud = DrivingHud::Instance();
    if (hud && !blinkerTutorialComplete && !signals && hasToSignal) // else there is nothing to teach
        hud->ShowBlinkersNotification(Notice::Of("Blinkers.Hint")
                                          .While(car, [car] { return !car->isLeftBlinkerOn && !car->isRightBlinkerOn; })
                                          .Then([] { blinkerTutorialComplete = true; }));
    isActive = true;
    left = right = false;
    // Whoever cuts the corner has touched no side.
    const auto sides = Owner().GetAllInChildren<TurnSubColliders>();
    if (TurnSubColliders* side = myCar ? SideOf(myCar->Owner(), -myCar->Owner().Forward()) : nullptr;
        side && std::ranges::none_of(sides, &TurnSubColliders::enterFromThisSide))
        side->enterFromThisSide = true;
}

void BlinkerReward::OnTriggerStay(Collider& other)
{
    if (!IsPlayerCar(other) || !myCar) return;
    Signalling::judgedAt = time::Now();
    left |= myCar->isLeftBlinkerOn;
    right |= myCar->isRightBlinkerOn;
}

void BlinkerReward::OnTriggerExit(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    if (myCar) Judge(myCar->Owner());
    myCar = {};
    isActive = false;
}

void BlinkerReward::Judge(const Object& car) const
{
    const TurnSubColliders* exit = SideOf(car, car.Forward());
    if (!exit) return; // it rolls back out of it, say
    exit->Leave(car);
    for (TurnSubColliders* side : Owner().GetAllInChildren<TurnSubColliders>()) side->enterFromThisSide = false;
}

// By where it is, and by a way: in a wide turn it comes near the side ahead, too.
TurnSubColliders* BlinkerReward::SideOf(const Object& car, Vector3 way) const
{
    TurnSubColliders* nearest = nullptr;
    float most = 1;
    for (TurnSubColliders* side : Owner().GetAllInChildren<TurnSubColliders>())
    {
        const Vector3 out = glm::normalize(side->Owner().Position() - Owner().Position());
        const float fits = glm::dot(out, glm::normalize(car.Position() - Owner().Position()) + way);
        if (fits > most) most = fits, nearest = side;
    }
    return nearest;
}

void TurnSubColliders::OnStart() { rewardCol = Owner().GetInParents<BlinkerReward>(); }

void TurnSubColliders::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || rewardCol->isActive) return;
    for (const auto& side : {leftSide, rightSide, straightSide})
        if (side) side->enterFromThisSide = false;
    enterFromThisSide = true;
}

bool TurnSubColliders::IsTurning(const Object& car) const
{
    constexpr float Turned = 0.25f, Soon = 1; // radians, also of a car that has only begun to turn; seconds
    const Vector3 out = Normalized(Owner().Position() - rewardCol->Owner().Position());
    const float turn = car.Get<RigidBody>()->AngularVelocity().y;
    const float right = glm::dot(car.Forward(), glm::cross(Up, out)) + turn * Soon;
    return (rewardCol->right && right > Turned) || (rewardCol->left && right < -Turned);
}

// He has missed the street, and comes onto the corner: the pavement is judged, and a house would end a beginner's lesson.
void TurnSubColliders::RepeatLesson() const
{
    for (Patience* lesson : FindComponents<Patience>())
        if (lesson->rule == judge::Rule::Blinkers) lesson->Repeat("Advice.Blinkers.Late", Owner());
}

void TurnSubColliders::Leave(const Object& car) const
{
    constexpr float WentWrong = 2; // seconds: a car that has run over the corner, say, didn't mean to leave there
    const auto [left, right] = std::pair(rewardCol->left, rewardCol->right);
    const auto cameFrom = [](const Ref<TurnSubColliders>& side) { return side && side->enterFromThisSide; };
    Signalling::judgedAt = time::Now();
    const bool turns = !cameFrom(straightSide), signals = left || right;
    const bool signalsAround = left && enterFromThisSide; // and drives back the way it came
    if ((left && cameFrom(rightSide)) || (right && cameFrom(leftSide)))
        judge::Reward(KRVGameConstants::BlinkersCoinsReward, 0, Notice::Of(reason2));
    else if (!turns && IsTurning(car))
        RepeatLesson();
    else if ((turns || signals) && !signalsAround && !drive::IsFree() && !judge::HasErred(WentWrong))
        judge::Blame(judge::Rule::Blinkers, Notice::Of(reason), &Owner(), Signalling::AdviceFor(turns, signals));
}
