#include "ui/rewards/challenge_rewards.h"

#include "core/open_screens.h"
#include "core/state/cars.h"
#include "core/state/neighbours.h"
#include "engine/audio/audio.h"
#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"
#include "services/rewarded_ad_placements.h"

using namespace KRVGameConstants;

SCENE_FIELDS(ChallengeRewardManager, rewardDispayPanel)
SCENE_NEEDS(ChallengeRewardManager, rewardDispayPanel)
SCENE_OPERATIONS(ChallengeRewardManager, WatchVideoToDoubleCoins, WatchVideoToDoubleBlueprints)
SCENE_FIELDS(ChallengeRewardProgress, points, NextRewardImage, NextRewardText, rewards)
SCENE_NEEDS(ChallengeRewardProgress, points, NextRewardImage, NextRewardText, rewards)
SCENE_OPERATIONS(ChallengeRewardProgress, GotoChallengeMenu)

namespace
{

// Blueprints in place of a car that is owned already. No amount: the car.
Amount PrizeOf(const ChallengeRewards& step)
{
    for (PriceOptions currency : {PriceOptions::COINS, PriceOptions::BLUEPRINTS, PriceOptions::KEYS})
        if (step.type == CurrencyOf(currency)->word) return {currency, std::atoi(step.value.c_str())};
    if (!IsCarUnlocked(step.value)) return {};
    return {PriceOptions::BLUEPRINTS, step.value == "ts_suv_004" ? 6 : step.value == "ts_cup_002" ? 7 : 10};
}

}

// ---- The reward

void ChallengeRewardManager::GiveReward()
{
    const auto ladder = ChallengeData::Instance();
    const ChallengeRewards* step = ladder ? ladder->NextReward() : nullptr;
    if (!step || !ChallengeData::IsChallengeRewardAvailable) return;
    const Amount prize = PrizeOf(*step);
    {
        const preferences::Together reward;
        if (prize.count == 0) UnlockCar(step->value);
        PayOut(prize);
        ladder->RewardPaid();
    }
    if (prize.count == 0)
        rewardDispayPanel->ShowCar(step->value, "interim");
    else
        rewardDispayPanel->Show(prize);
}

void ChallengeRewardManager::Watch()
{
    rewardDispayPanel->WatchVideoToDouble(
        {RewardedAdPlacements::Reward_Video_Blueprints, "challengegift", "challenge_reward", "challenges"});
}

// ---- The way there

void ChallengeRewardProgress::OnStart() { StartRoutine(Show()); }

Routine ChallengeRewardProgress::Show()
{
    const int wins = std::min<int>(ChallengeData::ChallengeLevelWinCount, std::ssize(points->Bars));
    ShowNextReward();
    if (OpenScreens::Has(GameScreen::RaceResult)) // where the last of them is new
    {
        points->SetBars(wins - 1);
        co_await RealSeconds(1);
        if (const auto game = GameManager::Instance()) game->PlayEffect(resources::Load<Sound>("Sounds/Star"));
    }
    points->SetBars(wins);
    if (!ChallengeData::IsChallengeRewardAvailable) co_return;
    co_await RealSeconds(1);
    rewards->GiveReward();
    points->SetBars(ChallengeData::ChallengeLevelWinCount);
    ShowNextReward();
}

void ChallengeRewardProgress::ShowNextReward() const
{
    const auto ladder = ChallengeData::Instance();
    const ChallengeRewards* step = ladder ? ladder->NextReward() : nullptr;
    if (!step) return;
    const Amount next = PrizeOf(*step);
    NextRewardImage->sprite = resources::Load<Sprite>(next.count > 0 ? std::string(CurrencyOf(next.currency)->icon)
                                                                     : "CarsImage/" + step->value + "_Image");
    constexpr float Margin = 2.2f; // around a car in its picture
    NextRewardImage->Owner().SetLocalScale(Vector3(next.count > 0 ? 1 : Margin));
    NextRewardText->SetText(next.count > 0 ? std::to_string(next.count) : "");
}

void ChallengeRewardProgress::GotoChallengeMenu() { neighbours.OpenMenuTab(ChapterMode::Challenge); }
