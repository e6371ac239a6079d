#include "rules/zones/crossroads.h"

#include "core/state/economy.h"
#include "core/state/settings.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "rules/zones/signalling.h"
#include "vehicle/drive/driving_hud.h"

SCENE_FIELDS(BlinkerReward)
SCENE_FIELDS(TurnSubColliders, leftSide, rightSide, straightSide, reason, reason2)

namespace
{
void ForgetJudgement() { BlinkerReward::judgedAt = -1000; }
BEFORE_FIRST_SCENE(ForgetJudgement)
}

void BlinkerReward::OnTriggerEnter(Collider& other)
{
    constexpr float Rolls = -0.5f; // metres per second
    if (!IsPlayerCar(other) || myCar) return;
    const Ref<VehicleControl> car = CarOf(other);
    if (car && glm::dot(car->myRigidbody->Velocity(), car->Owner().Forward()) < Rolls) return; // a turn is put right
    myCar = car;
    const bool signals = myCar && (myCar->isLeftBlinkerOn || myCar->isRightBlinkerOn);
    const bool hasToSignal = myCar && !Signalling::EntersRoundabout(myCar->Owner());
    if (!blinkerTutorialComplete && !signals && hasToSignal) // else there is nothing to teach
    {
        KRVGameConstants::SelectedInstructorMood = "Happy";
        if (const auto hud = DrivingHud::Instance()) hud->ShowBlinkersNotification();
        blinkerTutorialComplete = true;
    }
    isActive = true;
    left = right = false;
}

void BlinkerReward::OnTriggerStay(Collider& other)
{
    if (!IsPlayerCar(other) || !myCar) return;
    judgedAt = time::Now();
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

// By where it is, and where it looks: in a wide turn it comes near the side ahead, too.
void BlinkerReward::Judge(const Object& car) const
{
    const TurnSubColliders* exit = nullptr;
    float most = 1; // a car that rolls back out of it isn't judged
    for (const TurnSubColliders* side : Owner().GetAllInChildren<TurnSubColliders>())
    {
        const Vector3 out = glm::normalize(side->Owner().Position() - Owner().Position());
        const float fits = glm::dot(out, glm::normalize(car.Position() - Owner().Position()) + car.Forward());
        if (fits > most) most = fits, exit = side;
    }
    if (exit) exit->Leave();
}

void TurnSubColliders::OnStart() { rewardCol = Owner().GetInParents<BlinkerReward>(); }

void TurnSubColliders::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || rewardCol->isActive) return;
    for (const auto& side : {leftSide, rightSide, straightSide})
        if (side) side->enterFromThisSide = false;
    enterFromThisSide = true;
}

void TurnSubColliders::Leave() const
{
    constexpr float WentWrong = 2; // seconds: a car that has run over the corner, say, didn't mean to leave there
    const auto [left, right] = std::pair(rewardCol->left, rewardCol->right);
    const auto cameFrom = [](const Ref<TurnSubColliders>& side) { return side && side->enterFromThisSide; };
    BlinkerReward::judgedAt = time::Now();
    const bool isRight =
        (left && cameFrom(rightSide)) || (right && cameFrom(leftSide)) || (!left && !right && cameFrom(straightSide));
    if (isRight)
        judge::Reward(KRVGameConstants::BlinkersCoinsReward, 0, Notice::Of(reason2));
    else if (!judge::IsFreeDrive() && !judge::HasErred(WentWrong))
        judge::Blame(judge::Rule::Blinkers, Notice::Of(reason), &Owner(),
                     Signalling::AdviceFor(!cameFrom(straightSide), left || right));
}
