#include "rules/zones/crossroads.h"

#include "core/state/economy.h"
#include "core/state/settings.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/drive/driving_hud.h"

SCENE_FIELDS(BlinkerReward)
SCENE_FIELDS(TurnSubColliders, leftSide, rightSide, straightSide, reason, reason2)

void BlinkerReward::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || myCar) return;
    if (!blinkerTutorialComplete)
    {
        KRVGameConstants::SelectedInstructorMood = "Happy";
        if (const auto hud = DrivingHud::Instance()) hud->ShowBlinkersNotification();
        blinkerTutorialComplete = true;
    }
    myCar = CarOf(other);
    isActive = true;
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
    const bool left = rewardCol->myCar->isLeftBlinkerOn, right = rewardCol->myCar->isRightBlinkerOn;
    const auto cameFrom = [](const Ref<TurnSubColliders>& side) { return side && side->enterFromThisSide; };
    const int coins = KRVGameConstants::BlinkersCoinsReward;
    if ((left && cameFrom(rightSide)) || (right && cameFrom(leftSide)))
    {
        judge::PayCoins(coins);
        judge::CountEarned(coins);
        judge::Say(coins, Notice::Of(reason2));
    }
    else if (!left && !right && cameFrom(straightSide))
    {
        judge::PayCoins(coins);
        judge::Say(0, Notice::Of(reason2)); // a matter of course
    }
    else if (!judge::IsFreeDrive())
    {
        judge::ruleBroken(*this);
        judge::Say(0, Notice::Of(reason));
    }
}
