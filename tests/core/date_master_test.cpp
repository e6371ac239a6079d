#include "core/services/date_master.h"
#include "engine/net/http.h"
#include "engine/storage/preferences.h"
#include "support/engine_test.h"

using std::chrono::hours;

class DateMasterTest : public EngineTest
{
protected:
    static dates::Time At(int day, int hour) // of March 2026, on the player's clock
    {
        std::tm date{.tm_hour = hour, .tm_mday = day, .tm_mon = 2, .tm_year = 126, .tm_isdst = -1};
        return std::chrono::system_clock::from_time_t(std::mktime(&date));
    }
    // Starts the game at that moment.
    DateMaster& Launch(dates::Time now)
    {
        Restart();
        time::SetDate(now);
        auto& clock = CreateObject("Clock").Add<DateMaster>();
        Frames(1);
        return clock;
    }
};

TEST_F(DateMasterTest, CountsDaysOf24HoursSinceTheFirstLaunch)
{
    const dates::Time first = At(3, 23);
    const std::pair<hours, int> cases[] = {
        {hours(0), 1}, {hours(9), 1}, {hours(24), 2}, {hours(24 * 9 + 23), 10}, {-hours(20), 1}, {-hours(36), 0},
    };
    for (auto [later, day] : cases) EXPECT_EQ(Launch(first + later).returnDays(), day) << later.count();

    // It goes on while the game runs.
    DateMaster& clock = Launch(first);
    time::SetDate(first + hours(25));
    Frames(6);
    EXPECT_EQ(clock.returnDays(), 2);
}

TEST_F(DateMasterTest, CountsTheDaysSinceTheLastOneThatWasKept)
{
    EXPECT_EQ(Launch(At(3, 8)).ConsecutiveDays(), 0);
    for (const char* kept : {"no date", "", "9223372036854775807"})
    {
        preferences::SetText("lastSavedDateString", kept);
        EXPECT_EQ(Launch(At(3, 8)).ConsecutiveDays(), 0) << kept;
    }
    preferences::SetText("lastSavedDateString", dates::ToBinaryText(dates::Midnight(At(3, 20))));
    const std::pair<dates::Time, int> cases[] = {{At(3, 23), 0}, {At(4, 1), 1}, {At(6, 12), 3}, {At(31, 12), 28}};
    for (auto [now, days] : cases) EXPECT_EQ(Launch(now).ConsecutiveDays(), days) << days;
}

TEST_F(DateMasterTest, ARowOfDaysSurvivesAJourney)
{
    struct Zone
    {
        explicit Zone(const char* name) { Set(name); }
        ~Zone() { unsetenv("TZ"), tzset(); }
        static void Set(const char* name) { setenv("TZ", name, 1), tzset(); }
    };
    // Hours east of Greenwich have a minus here.
    for (auto [from, to] :
         {std::pair("UTC-9", "UTC+5"), {"UTC+5", "UTC-9"}, {"UTC-14", "UTC+10"}, {"UTC+10", "UTC-14"}})
    {
        SCOPED_TRACE(fmt::format("{} to {}", from, to));
        const Zone zone(from);
        preferences::SetText("lastSavedDateString", dates::ToClockText(dates::Midnight(At(3, 20))));
        Zone::Set(to);
        EXPECT_EQ(Launch(At(3, 23)).ConsecutiveDays(), 0);
        EXPECT_EQ(Launch(At(4, 1)).ConsecutiveDays(), 1);
        EXPECT_EQ(Launch(At(4, 23)).ConsecutiveDays(), 1);
        EXPECT_EQ(Launch(At(5, 1)).ConsecutiveDays(), 2);
    }
}

TEST_F(DateMasterTest, ReadsTheDatesOfOlderSaves)
{
    // Noon of 1 January 2024: by the player's clock, by that of the world, and marked as the player's own.
    std::tm noon{.tm_hour = 12, .tm_mday = 1, .tm_year = 124, .tm_isdst = -1};
    const auto local = std::chrono::system_clock::from_time_t(std::mktime(&noon));
    const auto universal = std::chrono::system_clock::from_time_t(timegm(&noon));
    EXPECT_EQ(dates::FromBinaryText("638397072000000000", {}), local);
    EXPECT_EQ(dates::FromBinaryText("5250083090427387904", {}), universal);
    EXPECT_EQ(dates::FromBinaryText("-8584974964854775808", {}), universal);
    EXPECT_EQ(dates::ToBinaryText(universal), "-8584974964854775808");
}
