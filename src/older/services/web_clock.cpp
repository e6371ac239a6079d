/*
 * Finds the date at the start and hands it to DateMaster::FirstLaunch. With the web clock, that
 * waits for an answer that can be read; if none comes, FirstLaunch isn't called, and currentDate
 * goes back to time::Date().
 */
#include "older/services/web_clock.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/net/http.h"
#include "platform/settings.h"

SCENE_FIELDS(DateMaster_, useWebClock, maxRetries)

void DateMaster_::OnStart()
{
    currentDate = time::Date();
    if (useWebClock)
        StartRoutine(AskForTheTime());
    else
        DateMaster::FirstLaunch(currentDate);
}

Routine DateMaster_::AskForTheTime()
{
    std::string problem;
    // The first try doesn't count as a retry: maxRetries of 3 allows four requests, one straight
    // after the other.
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
        DateMaster::FirstLaunch(currentDate);
    else
    {
        log::Error("Error Loading World Clock:{}", problem);
        currentDate = time::Date();
    }
}
