// Statistics of the menu in which races are chosen and paid for.

#include "core/once.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/text.h"
#include "levels/level_data_manager.h"
#include "races/challenge_data.h"
#include "services/statistics.h"
#include "ui/races/challenge_menu_manager.h"
#include "ui/races/race_mode_button.h"

using namespace KRVGameConstants;
using namespace KRVFirebaseEventsManager;

namespace
{

// ---- The next race

void TellNextRace(int race, const char* action, const char* button = "")
{
    AnalyticsEvent event("select_chapter");
    event.With("content_name", ChapterPlayed())
        .With("level", race)
        .With("count_coins", ChallengeData::PrizeOf(race))
        .With("rule_1", "seatbelt");
    if (const Level* level = SelectedOf<Level>())
        for (size_t i = 0; i < std::min<size_t>(level->signNames.size(), 2); ++i)
            event.With(fmt::format("rule_{}", i + 2), level->signNames[i].GetValue("English"));
    event.WithAny("button_name", button).With("action", action).With("chapter_state", "unlocked").Send();
}

LISTENS(ChallengeMenuManager::shown, [](int race) {
    if (race > 0) return TellNextRace(race, "shown");
    AnalyticsEvent("select_chapter")
        .With("content_name", ChapterPlayed())
        .With("action", "shown")
        .With("source", ChallengeMenuManager::sourceFromScreen)
        .With("chapter_state", "locked")
        .Send();
})
LISTENS(ChallengeMenuManager::chosen, [](int race) { TellNextRace(race, "tap", "lets_play"); })

LISTENS(ChallengeMenuManager::wantsVideo, [] {
    AnalyticsEvent("select_chapter")
        .With("content_name", ChapterPlayed())
        .With("source", ChallengeMenuManager::sourceFromScreen)
        .With("button_name", "video")
        .With("action", "tap")
        .Send();
})
LISTENS(ChallengeMenuManager::openedByVideo, [](int race) {
    const Item item{.source = "home",
                    .itemType = "chapter",
                    .itemName = fmt::format("challege_level_{}", race),
                    .unlockType = "rv_challenge_unlock",
                    .itemCategory = "chapter",
                    .count = 1,
                    .action = "video"};
    UnlockItemAttemptEvent_challengeHome(item, race);
    UnlockItemEvent_challengeHome(item, race);
})

// ---- Cups, which cost an entry

std::string CupName(RaceModes cup) { return text::ToLower(EnumName(cup)); }

AnalyticsEvent CupEvent(const char* name)
{
    AnalyticsEvent event(name);
    event.With("content_name", ChapterPlayed());
    return event;
}

LISTENS(RaceModeButton::chosen, [](RaceModes cup) {
    if (Once("MultiPlayerFTUE_tap_level_1"))
    {
        AnalyticsEvent("ftue").With("multiplayer_tap_level_1", "tap").Send();
        AnalyticsEvent("multiplayer_ftue_tap_level_1").With("tap", "tap").Send();
    }
    CountPlay(text::ToLower(EnumName(GameMode::Challenge)));
    CupEvent("select_mode").With("mode_name", CupName(cup)).SendWithNext();
})

LISTENS(RaceModeButton::paid, [](RaceModes cup, int coins, const std::string& origin) {
    SpendVirtualCurrency({.itemName = "multiplayer_entry_fee_" + CupName(cup),
                          .currencyName = "coins",
                          .currencyValue = coins,
                          .currencySourceType = origin});
    CupEvent("multiplayer_mode_entry").With("coins", coins).Send();
})

LISTENS(RaceModeButton::videoCounted, [](int watched) {
    CupEvent("multiplayer_mode_video_watched").With("video_watched", watched).Send();
    GetVideoWatchedEvent();
})
LISTENS(RaceModeButton::hasNoVideo,
        [](const char* popup) { CupEvent("multiplayer_mode_video_watched").With("popup", popup).Send(); })

}
