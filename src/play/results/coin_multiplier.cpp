#include "play/results/coin_multiplier.h"

#include "services/firebase_events_manager.h"

using namespace KRVFirebaseEventsManager;

int coin_multiplier::NextOffer()
{
    const int multiplier = MultiplayerCount % 2 == 0 ? 3 : 2;
    MultiplayerCount = MultiplayerCount + 1;
    return multiplier;
}

void coin_multiplier::CountOffer(int multiplier, const char* action)
{
    LevelEvent("display_interim_right_panel")
        .With("panel_right", "rewards_video_multiplier")
        .With("multiplier", multiplier)
        .With("action", action)
        .Send();
}

void coin_multiplier::CountWatched(int multiplier, const char* unlockType, int all)
{
    AnalyticsEvent("video_watched_cumulative").With("rewarded", "interim_screen").SendWithNext();
    UnlockItemEvent({.source = "interim",
                     .itemType = "rewards",
                     .itemName = fmt::format("multiplier_{}", multiplier),
                     .unlockType = unlockType,
                     .itemCategory = "multiplier",
                     .count = all,
                     .currency = "coins"});
    GetVideoWatchedEvent();
}
