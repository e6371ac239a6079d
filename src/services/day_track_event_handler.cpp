/*
 * Compares today's local date with the stored one at the start and, when they differ, raises the
 * day count and reports it to DaysRetention.
 */
#include "services/day_track_event_handler.h"

#include "engine/core/time.h"
#include "engine/storage/stored.h"
#include "services/firebase_events_manager.h"

#include <fmt/chrono.h>

SCENE_FIELDS(DayTrackEventHandler)

void DayTrackEventHandler::OnStart()
{
    static Stored<int> days{"RetentionDaysCounter", 0, Saves::Later};
    static Stored<std::string> lastDay{"current_retention_day", ""};

    const std::time_t now = std::chrono::system_clock::to_time_t(time::Date());
    const std::string today = fmt::format("{:%Y-%m-%d}", fmt::localtime(now));
    // Only equality counts: a clock set back also makes a new day.
    if (lastDay.Get() == today) return;
    days = days + 1;
    lastDay = today;
    KRVFirebaseEventsManager::DaysRetention(days);
}
