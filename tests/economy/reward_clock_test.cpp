// The clock behind gifts and crates, and what a turned clock gains.

#include "economy/gifts/kept_wait.h"

#include "core/state/remote_values.h"
#include "economy/experience/reward_unlock_config.h"
#include "engine/core/time.h"
#include "engine/net/http.h"
#include "support/engine_test.h"
#include "support/http_server.h"

using namespace std::chrono_literals;

class RewardClockTest : public AssetTest
{
protected:
    RewardSystem& Begin()
    {
        RewardSystem& clock = CreateObject("Clock").Add<RewardSystem>();
        Seconds(1.5f);
        return clock;
    }
    const dates::Time noon = *dates::FromIsoText("2026-12-24T12:00:00Z");
};

TEST_F(RewardClockTest, AGiftIsThereAfterItsWait)
{
    time::SetDate(noon);
    RewardSystem& clock = Begin();
    EXPECT_TRUE(clock.isRewardAvailable()); // never taken
    EXPECT_EQ(clock.GetRemainingTime(), 15h);

    RewardSystem::isRewardAvailablebyVideo = true;
    clock.Take(RewardSystem::isRewardAvailablebyVideo);
    clock.CheckifRewardsAvailable();
    EXPECT_FALSE(RewardSystem::isRewardAvailablebyVideo);
    EXPECT_TRUE(clock.isRewardAvailable()) << "the video's goes first";
    clock.Take(RewardSystem::isRewardAvailablebyVideo);
    const struct
    {
        RewardSystem::Wait later;
        bool isThere;
    } cases[] = {{0h, false}, {14h + 59min, false}, {15h + 5s, true}, {-20h, true}}; // set back: it takes nothing away
    for (const auto& c : cases)
    {
        time::SetDate(noon + c.later);
        Seconds(1.1f);
        clock.CheckifRewardsAvailable();
        EXPECT_EQ(clock.isRewardAvailable(), c.isThere);
        EXPECT_NEAR(std::chrono::duration<double>(clock.GetRemainingTime() - (15h - c.later)).count(), 0, 4);
    }
    time::SetDate(noon - 3h); // set back by less: the wait begins again, and gets no longer
    Seconds(1.1f);
    clock.CheckifRewardsAvailable();
    EXPECT_LE(clock.GetRemainingTime(), 15h);

    preferences::SetText("LastRewardTime", "yesterday, I think");
    clock.CheckifRewardsAvailable();
    EXPECT_TRUE(clock.isRewardAvailable());
}

TEST_F(RewardClockTest, WhoeverTurnsHisClockGainsNothing)
{
    HttpServer server;
    server.answers["/api/json/est/now"] = {.body = R"({"currentDateTime": "2026-12-24T07:00-05:00"})"};
    Write("settings/services.json", R"({"worldClock": ")" + server.Address("") + "\"}");
    net::SetOnline(true);
    for (const auto turned : {3h, -3h})
    {
        KeptWait card{"card_isRunning", "card_start"};
        time::SetDate(noon);
        card.Begin();
        time::SetDate(noon + turned);
        RewardSystem& clock = CreateObject("Clock").Add<RewardSystem>();
        card.Left(20min); // a screen looks before the world clock has answered
        Seconds(1.5f);
        ASSERT_TRUE(clock.isInitialized);
        EXPECT_FALSE(clock.isErrorConnect);
        EXPECT_LT(std::chrono::abs(clock.now - noon), 1min);
        EXPECT_GT(card.Left(20min), 18min);
        Destroy(&clock.Owner());
        Frames(2);
    }
}

TEST(Dates, AreWrittenWithTheirPlaceInTheWorld)
{
    EXPECT_EQ(dates::WaitText(14h + 7min + 30s + 900ms), "14:07:30");
    EXPECT_EQ(dates::WaitText(-5s), "00:00:00");

    const dates::Time moment = *dates::FromIsoText("2026-12-24T12:00:30.5Z");
    EXPECT_EQ(dates::FromIsoText("2026-12-24T07:00:30.5000000-05:00"), moment);
    EXPECT_EQ(dates::FromIsoText("2026-12-24T17:30:30.5+05:30"), moment);
    EXPECT_EQ(dates::FromIsoText(dates::ToIsoText(moment)), moment);
    for (const char* text : {"", "soon", "2026-12-24", "[]"}) EXPECT_EQ(dates::FromIsoText(text), std::nullopt);
    for (const char* answer : {"", "[]", "{}", R"({"currentDateTime": 5})"})
        EXPECT_EQ(dates::FromWorldClock(answer, moment), std::nullopt);
}

TEST(RewardUnlockConfig, CountsByKey)
{
    RewardUnlockConfigSO config;
    config.Init(R"({"data": [{"key": "videos_count", "count": 2}, {"key": "coins_count"}, {"key": 7}, 3]})");
    EXPECT_EQ(config.CountForKey("videos_count"), 2);
    EXPECT_EQ(config.CountForKey("coins_count"), 0);
    EXPECT_EQ(config.CountForKey("Videos_Count"), 0);
    config.Init("no counts");
    EXPECT_EQ(config.CountForKey("videos_count"), 2);
}
