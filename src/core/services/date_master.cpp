#include "core/services/date_master.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/net/http.h"
#include "engine/storage/stored.h"
#include "platform/settings.h"

SCENE_FIELDS(DateMaster, interval)
SCENE_FIELDS(DateMaster_, useWebClock, maxRetries)

namespace
{
Stored<std::string> firstLaunch{"DateString", ""}, lastDay{"lastSavedDateString", ""};

dates::Time FirstLaunch(dates::Time now)
{
    if (!firstLaunch.IsSet()) firstLaunch = dates::ToBinaryText(now);
    return dates::FromBinaryText(firstLaunch.Get(), now);
}
}

void DateMaster::GameSetup()
{
    SingletonPersistant::GameSetup();
    currentDate = time::Date();
    oldDate = FirstLaunch(currentDate);
}

void DateMaster::OnFrame()
{
    if (time::FrameCount() % std::max(interval, 1) == 0) currentDate = time::Date();
}

int DateMaster::ConsecutiveDays() const
{
    const dates::Time today = dates::Midnight(time::Date());
    // A day in which the clocks change is an hour shorter or longer.
    return dates::WholeDays(dates::FromBinaryText(lastDay.Get(), today), today + std::chrono::hours(1));
}

void DateMaster_::OnStart()
{
    currentDate = time::Date();
    if (useWebClock)
        StartRoutine(AskForTheTime());
    else
        FirstLaunch(currentDate);
}

Routine DateMaster_::AskForTheTime()
{
    std::string problem;
    for (int tries = 0; tries <= maxRetries && !initialized; ++tries)
    {
        if (tries > 0) log::Warning("Error Loading World Clock. Retrying connection {}", tries);
        const net::Response answer = co_await net::Get(platform::Settings().worldClock + "/api/json/est/now", 10);
        problem = answer.error;
        const auto now = answer ? dates::FromWorldClock(answer.body, time::Date()) : std::nullopt;
        if (!now) continue;
        currentDate = *now;
        initialized = true;
    }
    if (initialized)
        FirstLaunch(currentDate);
    else
    {
        log::Error("Error Loading World Clock:{}", problem);
        currentDate = time::Date();
    }
}
