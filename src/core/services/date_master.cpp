#include "core/services/date_master.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/storage/stored.h"

SCENE_FIELDS(DateMaster, interval)

namespace
{
Stored<std::string> firstLaunch{"DateString", ""}, lastDay{"lastSavedDateString", ""};
}

dates::Time DateMaster::FirstLaunch(dates::Time now)
{
    if (!firstLaunch.IsSet()) firstLaunch = dates::ToBinaryText(now);
    return dates::FromBinaryText(firstLaunch.Get(), now);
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
