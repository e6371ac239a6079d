#include "rules/zones/crossroads.h"

#include "core/state/economy.h"
#include "core/state/settings.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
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
    if (!IsPlayerCar(other) || myCar) return;
    myCar = CarOf(other);
    const bool signals = myCar && (myCar->isLeftBlinkerOn || myCar->isRightBlinkerOn);
    if (!blinkerTutorialComplete && !signals) // else there is nothing to teach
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
    myCar = {};
    isActive = false;
}

void TurnSubColliders::OnStart() { rewardCol = Owner().GetInParents<BlinkerReward>(); }

void TurnSubColliders::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    if (rewardCol->isActive)
        Leave();
    else
        ComeIn();
}

void TurnSubColliders::ComeIn()
{
    for (const auto& side : {leftSide, rightSide, straightSide})
        if (side) side->enterFromThisSide = false;
    enterFromThisSide = true;
}

void TurnSubColliders::Leave() const
{
    const auto [left, right] = std::pair(rewardCol->left, rewardCol->right);
    const auto cameFrom = [](const Ref<TurnSubColliders>& side) { return side && side->enterFromThisSide; };
    BlinkerReward::judgedAt = time::Now();
    const bool isRight =
        (left && cameFrom(rightSide)) || (right && cameFrom(leftSide)) || (!left && !right && cameFrom(straightSide));
    if (isRight)
        judge::Reward(KRVGameConstants::BlinkersCoinsReward, 0, Notice::Of(reason2));
    else if (!judge::IsFreeDrive())
        judge::Blame(judge::Rule::Blinkers, Notice::Of(reason), &Owner());
}
