#include "ui/store/reward_video_button.h"

#include "core/open_screens.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
#include "services/rewarded_ad_placements.h"
#include "services/video_countdown.h"

using namespace KRVFirebaseEventsManager;

SCENE_FIELDS(RewardVideoButton, rewardedCurrency, rewardText, videoButtonText, reward, purse)
SCENE_NEEDS(RewardVideoButton, rewardText, videoButtonText, reward, purse)
SCENE_OPERATIONS(RewardVideoButton, WatchRewardedVideo)

namespace
{
const char* PlacementOf(const FreeReward& offer)
{
    using namespace RewardedAdPlacements;
    return offer.rewardType == PriceOptions::KEYS ? Reward_Video_Keys : Reward_Video_Blueprints;
}
}

const FreeReward& RewardVideoButton::Data() const
{
    return *resources::Load<FreeReward>("FreeRewardData/FreeReward_" + std::string(EnumName(rewardedCurrency)));
}

void RewardVideoButton::UpdateUI()
{
    rewardText->SetText(Data().RewardDescription());
    videoButtonText->SetText(Data().VideoButtonDescription());
}

void RewardVideoButton::WatchRewardedVideo()
{
    TapScreenButton(fmt::format("free_{}_video", CurrencyOf(rewardedCurrency)->word),
                    OpenScreens::Has(GameScreen::MainMenu) ? "home" : "store");
    KRVGameConstants::isFreeRewardPressedinStore = true;
    KRVAdHelper::AskForRewardedVideo(this,
                                     {.placement = PlacementOf(Data()), .rewarded = [this] { UnlockRewardbyVideo(); }});
    KRVGameConstants::isFreeRewardPressedinStore = false;
}

void RewardVideoButton::UnlockRewardbyVideo()
{
    const FreeReward& offer = Data();
    if (!offer.IsThere()) return;
    Stored<int> left = offer.VideosRemaining();
    counted::Limit(left, offer.VideosRequired());
    const Amount prize{rewardedCurrency, offer.RewardAmount()};
    Item item{.source = "store",
              .itemType = "store_videos",
              .itemName = std::string(CurrencyOf(rewardedCurrency)->word),
              .unlockType = PlacementOf(offer),
              .count = offer.VideosRequired() - left + 1,
              .action = "video"};
    bool isGiven = false;
    counted::Video(left, [&] {
        PayOut(prize);
        left.Reset();
        offer.Rest().Begin();
        isGiven = true;
    });
    UpdateUI();
    GetVideoWatchedEvent();
    if (offer.VideosRequired() > 1) UnlockItemAttemptEvent(item);
    if (!isGiven) return;
    purse->Await(prize);
    purse->Collect(prize.currency, *reward);
    item.custItemLabel = item.itemName + "_count";
    item.custItemNo = prize.count;
    UnlockItemEvent(item);
}
