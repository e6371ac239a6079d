// Statistics of gifts, crates, scratch cards and the prizes of finished groups: what was in them, and the videos that were
// watched for them.

#include "core/open_screens.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/text.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "services/rewarded_ad_placements.h"
#include "services/statistics.h"
#include "ui/rewards/chapter_rewards.h"
#include "ui/rewards/crate_manager.h"
#include "ui/rewards/reward_interface.h"
#include "ui/rewards/scratch_card.h"

using namespace KRVFirebaseEventsManager;
using namespace KRVGameConstants;

namespace
{

std::string GiftWord(const Amount& prize) { return std::string(CurrencyOf(prize.currency)->giftWord); }

// Begins with the chapter and the number of the level only.
AnalyticsEvent ShortEvent(std::string name)
{
    AnalyticsEvent event(std::move(name));
    event.With("content_name", ChapterPlayed()).With("level", LastPlayedLevelNo.Get());
    return event;
}

// ---- Whatever was won

void TellWonCar(const std::string& car, const char* action)
{
    if (const auto record = CarDynamicData::Find(car))
        Congrats_events(OpenScreens::Asking(), "car", car, record->CarNumbInGarage, record->CategoryWord(), action);
}

LISTENS(PrizeReveal::carShown, [](const std::string& car, const char* way) {
    if (const auto record = CarDynamicData::Find(car))
        UnlockItemEvent({.source = OpenScreens::Asking(),
                         .itemType = "car",
                         .itemName = car,
                         .unlockType = way,
                         .itemNo = record->CarNumbInGarage,
                         .itemCategory = record->CategoryWord()});
    TellWonCar(car, "shown");
})
LISTENS(PrizeReveal::carAnswered,
        [](const std::string& car, bool isDriven) { TellWonCar(car, isDriven ? "drive" : "later"); })

LISTENS(PrizeReveal::paidAgain, [](const Amount& prize, const PrizeReveal::Doubling& offer) {
    if (!*offer.item) return; // a gift
    AnalyticsEvent("video_watched_cumulative").With(offer.counter, rewardsystemClickedFrom).SendWithNext();
    UnlockItemEvent({.source = OpenScreens::Asking(),
                     .itemType = "rewards",
                     .itemName = offer.item,
                     .unlockType = offer.unlockType,
                     .itemCategory = offer.category,
                     .count = prize.count,
                     .currency = GiftWord(prize),
                     .action = offer.action});
    GetVideoWatchedEvent();
})

// ---- Gifts

LISTENS(RewardInterface::taken, [](int coins) {
    ShortEvent("freegift_coins_collect")
        .With("screen", rewardsystemClickedFrom)
        .With("coins", std::to_string(coins))
        .Send();
})

LISTENS(RewardInterface::broughtByVideo, [] {
    AnalyticsEvent("video_watched_cumulative").With("freegift_resettimer", rewardsystemClickedFrom).SendWithNext();
    ShortEvent("freegift_video_watched").With("resettimer_video_source", rewardsystemClickedFrom).Send();
    WatchRewardedVideoEvent(
        {.source = rewardsystemClickedFrom, .videoType = RewardedAdPlacements::Freegift_Resettimer_Video});
    GetVideoWatchedEvent();
})

LISTENS(PrizeReveal::paidAgain, [](const Amount& prize, const PrizeReveal::Doubling& offer) {
    if (*offer.item) return;
    ShortEvent("freegift_video_watched")
        .With("doubleit_video_source", rewardsystemClickedFrom)
        .With("coins", prize.count)
        .Send();
    AnalyticsEvent("video_watched_cumulative").With("freegift_doubleit", rewardsystemClickedFrom).SendWithNext();
    WatchRewardedVideoEvent(
        {.source = rewardsystemClickedFrom, .videoType = offer.placement, .rewardCount = prize.count});
    GetVideoWatchedEvent();
})

// ---- Crates

std::string CrateName(Crate crate) { return crate == Crate::VIP ? "crate_vip" : "crate_free"; }

LISTENS(CrateManager::opening, [](Crate crate) {
    if (OpenScreens::Has(GameScreen::Interim))
        LevelEvent("display_interim_right_panel").With("panel_right", CrateName(crate)).With("action", "tap").Send();
})

LISTENS(CrateManager::opened, [](Crate crate, const Amount& prize) {
    if (prize.count <= 0) return; // a car has its own
    LevelEvent("get_crate_rewards")
        .With("type", "rewards_" + CrateName(crate))
        .With("source", OpenScreens::Asking())
        .With("currency", GiftWord(prize))
        .With("count", prize.count)
        .With("action", "claim_now")
        .Send();
})

LISTENS(CrateManager::videoCounted, [](Crate crate, int watched, bool isLast, const char* placement) {
    const bool isVip = crate == Crate::VIP;
    if (!isVip) AnalyticsEvent("video_watched_cumulative").With("crate_free", OpenScreens::Asking()).SendWithNext();
    GetVideoWatchedEvent();
    Item item{.source = OpenScreens::Asking(),
              .itemType = "rewards",
              .itemName = isLast ? CrateName(crate) : "",
              .unlockType = isVip ? "rv_rewardscreen_crate_vip_unlock" : placement,
              .itemCategory = isVip ? "vip" : "free",
              .count = watched,
              .action = "video"};
    UnlockItemAttemptEvent(item);
    if (isLast) UnlockItemEvent(item);
})

// ---- Finished groups and difficulties

LISTENS(ShowChapterRewardPopup::difficultyWon,
        [](const std::string& name) { KRVFirebaseHelper::UserProperty("unlock_" + text::ToLower(name), "1"); })
LISTENS(ShowChapterRewardPopup::shown, [](const Amount& prize) {
    LevelEvent("chapter_reward_popup")
        .With("action", "shown")
        .With(std::string(CurrencyOf(prize.currency)->word), prize.count)
        .Send();
})
LISTENS(ShowChapterRewardPopup::seen, [](const Amount& prize) {
    ShortEvent("chapter_reward_popup").With("keys", prize.count).Send(); // whatever the currency
})

// ---- Scratch cards

void TellCardScreen(const char* action)
{
    LevelEvent("display_mini_game").With("action", action).With("source", OpenScreens::Asking()).Send();
}

LISTENS(ScratchCardManagerUI::opened, [](bool hasCard) {
    const char* state = hasCard ? "unlocked" : "locked";
    if (!OpenScreens::Has(GameScreen::Interim))
        return LevelEvent("display_mini_game")
            .With("action", "shown")
            .With("state", state)
            .With("source", OpenScreens::Has(GameScreen::GameOver) ? "level_end" : "level_select")
            .Send();
    TellCardScreen("shown");
    LevelEvent("display_interim_right_panel")
        .With("panel_right", "scratch")
        .With("state", state)
        .With("source", "interim")
        .With("action", "tap")
        .Send();
})
LISTENS(ScratchCardManagerUI::buying, [] { TellCardScreen("tap"); })
LISTENS(ScratchCardManagerUI::closed, [] { TellCardScreen("close"); })

LISTENS(ScratchCardManagerUI::won, [](const PrizeItem& won, bool isBought) {
    const Amount prize = won.Pays();
    const std::string currency = prize.count > 0 ? GiftWord(prize) : "free_scratch";
    UnlockItemEvent_minigame({.source = OpenScreens::Asking(),
                              .itemType = "rewards",
                              .itemName = "scratch_card",
                              .itemCategory = "minigame",
                              .count = prize.count,
                              .currency = currency,
                              .action = isBought ? "scratch_again" : "scratch_now"},
                             prize.count > 0 ? currency + "_count" : "");
})

LISTENS(ScratchCardManagerUI::cardBought, [](int keys, const std::string& origin) {
    UnlockItemEvent({.source = OpenScreens::Asking(),
                     .itemType = "rewards",
                     .itemName = "scratch_card_rightpanel_timer_on",
                     .unlockType = "keys",
                     .itemCategory = "mini_game",
                     .count = keys,
                     .currency = "keys",
                     .currencySpent = origin,
                     .action = "keys"});
})

}
