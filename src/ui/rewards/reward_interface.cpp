#include "ui/rewards/reward_interface.h"

#include "core/open_screens.h"
#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/level_tables.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "economy/gifts/reward_system.h"
#include "engine/animation/animator.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"

using namespace KRVGameConstants;

SCENE_FIELDS(RewardBox, BoxButton, coins, index)
SCENE_NEEDS(RewardBox, BoxButton)
SCENE_FIELDS(RewardInterface, Title, TimeRemainingPanel, TimerText, CollectNowButton, BoxesPanel, CoinsWonPanel, BoxWon,
             LidWon, orCrate, howOften)
SCENE_NEEDS(RewardInterface, Title, TimeRemainingPanel, TimerText, CollectNowButton, BoxesPanel, CoinsWonPanel, BoxWon,
            LidWon)
SCENE_OPERATIONS(RewardInterface, WatchVideoToResetRewardTimer, WatchVideoToDoubleCoins)

namespace
{

// After a lesson they grow with the career; in the menu, what was played last has no say.
float GiftMultiplier()
{
    const bool isAfterLesson = (OpenScreens::Has(GameScreen::Interim) || OpenScreens::Has(GameScreen::GameOver)) &&
                               !drive::IsFree() && !drive::IsRace();
    return !isAfterLesson ? 1 : LevelTable<float>(ChapterMode::Career, "_gift_multiplier").Of(CurrentLevelNumber(), 1);
}

}

void RewardBox::OnCreate()
{
    BoxButton->clicked.Add(this, [this] {
        if (const auto screen = RewardInterface::Instance()) screen->RewardBoxOpened(coins, index);
    });
}

void RewardInterface::OnCreate()
{
    Newest::OnCreate();
    for (RewardBox* box : BoxesPanel->GetAllInChildren<RewardBox>(true)) Rboxes.emplace_back(box);
    if (const auto clock = RewardSystem::Instance()) clock->StartUpdateTimer();
}

void RewardInterface::OnStart() { ShowRewardScreen(); }

void RewardInterface::ShowRewardScreen()
{
    const auto clock = RewardSystem::Instance();
    const bool isThere = RewardSystem::IsGiftThere();
    Title->SetActive(isThere);
    const bool isChoice = clock && clock->isRewardAvailable();
    if (orCrate) orCrate->SetActive(isChoice);
    if (howOften)
        howOften->SetText(
            isChoice ? GlobalLocalisation::FormatText("Rewards.OneOfTwo", {static_cast<int>(RewardInterval)}) : "");
    TimeRemainingPanel->SetActive(!isThere);
    CollectNowButton->SetActive(!isThere && RewardSystem::isRewardsUnlockablebyVideo);
    if (auto* dance = BoxesPanel->Get<Animator>()) dance->SetEnabled(isThere);
    ShuffleBoxes();
    for (const Ref<RewardBox>& box : Rboxes) box->BoxButton->interactable = isThere;
}

// Which box holds the most is left to chance.
void RewardInterface::ShuffleBoxes()
{
    for (size_t i = 0; i < std::min(Rboxes.size(), Rewards.size()); ++i)
    {
        std::swap(Rewards[i], Rewards[i + random::Shared().Below(Rewards.size() - i)]);
        Rboxes[i]->coins = Rewards[i];
        Rboxes[i]->index = static_cast<int>(i);
    }
}

void RewardInterface::OnFrame()
{
    if (Title->IsActive() != RewardSystem::IsGiftThere())
        ShowRewardScreen(); // its time has come, or the crate was taken
    if (TimeRemainingPanel->IsActive())
        TimerText->SetText(dates::WaitText(RewardSystem::Instance()->GetRemainingTime()));
}

// ---- A box

void RewardInterface::RewardBoxOpened(int coins, int boxNo)
{
    const auto clock = RewardSystem::Instance();
    if (!clock || !RewardSystem::IsGiftThere() || boxNo < 0 || boxNo >= std::ssize(Rboxes)) return;
    const int coinsWon = static_cast<int>(GiftMultiplier() * static_cast<float>(coins));
    {
        const preferences::Together gift;
        PayOut({PriceOptions::COINS, coinsWon});
        clock->Take(RewardSystem::isRewardAvailablebyVideo);
    }
    const Object& box = Rboxes[static_cast<size_t>(boxNo)]->Owner();
    BoxWon->sprite = box.Get<Image>()->sprite;
    if (!box.Children().empty()) LidWon->sprite = box.Children().front()->Get<Image>()->sprite;
    CoinsWonPanel->Show({PriceOptions::COINS, coinsWon});
    ShowRewardScreen();
    taken(coinsWon);
}

// ---- Videos

void RewardInterface::WatchVideoToResetRewardTimer()
{
    KRVAdHelper::AskForRewardedVideo(this, {.placement = RewardedAdPlacements::Freegift_Resettimer_Video,
                                            .rewarded = [this] { ResetRewardTimer(); }});
}

void RewardInterface::ResetRewardTimer()
{
    {
        const preferences::Together video;
        rewardSystemResetVideoCounter = rewardSystemResetVideoCounter + 1;
        RewardSystem::isRewardsUnlockablebyVideo = false;
        RewardSystem::isRewardAvailablebyVideo = true;
    }
    ShowRewardScreen();
    broughtByVideo();
}

void RewardInterface::WatchVideoToDoubleCoins()
{
    CoinsWonPanel->WatchVideoToDouble({RewardedAdPlacements::Freegift_Rewards_Video});
}
