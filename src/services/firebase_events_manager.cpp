#include "services/firebase_events_manager.h"

#include "engine/storage/stored.h"
#include "services/adjust_event_handler.h"
#include "services/firebase_helper.h"

namespace KRVFirebaseEventsManager
{

void GetVideoWatchedEvent()
{
    static const Stored<int> watched{"VideoWatchedCount_", 0};
    watched = watched + 1;
    AdjustEventHandler::TrackEvent("watch_rewarded_video");
    const int count = watched;
    if (count != 5 && (count % 10 != 0 || count > 100)) return;
    const std::string name = fmt::format("watch_rewarded_video_{}", count);
    AnalyticsEvent(name).With("action", "video").Send();
    AdjustEventHandler::TrackEvent(name);
}

void DaysRetention(int days)
{
    static constexpr std::array Told{1, 2, 3, 7, 14, 21, 28, 45, 90};
    const int since = days - 1; // the first day is that of the installation
    if (std::ranges::find(Told, since) == Told.end()) return;
    AnalyticsEvent(fmt::format("get_user_day_{}", since)).With("action", fmt::format("day_{}", since)).Send();
    AdjustEventHandler::TrackEvent(fmt::format("Day_{}", since));
}

}
