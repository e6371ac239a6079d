// What the services write down on the player's own device.

#include "engine/storage/files.h"
#include "platform/analytics.h"
#include "platform/desktop/journal.h"
#include "platform/telemetry.h"
#include "support/engine_test.h"
#include <nlohmann/json.hpp>

using namespace platform;

class JournalsTest : public EngineTest
{
protected:
    static std::vector<engine::Json> Read(const std::string& name)
    {
        std::vector<engine::Json> entries;
        std::istringstream text(engine::files::Read(engine::files::DataFolder() / "journals" / name).value_or(""));
        for (std::string line; std::getline(text, line);) entries.push_back(engine::Json::parse(line));
        return entries;
    }
};

TEST_F(JournalsTest, AnalyticsKeepsTheOrderAndKindOfParameters)
{
    Analytics().Log("level end", {{"stars", 3}, {"level", "3"}, {"share", 0.5}, {"stars", 2}});
    Analytics().SetUserProperty("ad_ltv", "\xff broken letters");
    auto entries = Read("analytics.jsonl");
    ASSERT_EQ(entries.size(), 2);
    EXPECT_EQ(entries[0]["event"], "level end");
    EXPECT_EQ(entries[0]["parameters"].dump(), R"([{"stars":3},{"level":"3"},{"share":0.5},{"stars":2}])");
    EXPECT_EQ(entries[1]["user"], "ad_ltv");
}

TEST_F(JournalsTest, AFullJournalMakesRoomAndKeepsTheOneBefore)
{
    const std::string text(Journal::FullSize / 4, 'x');
    for (int i = 0; i < 8; ++i) EXPECT_TRUE(Journal("test").Add({{"number", i}, {"text", text}}));
    auto now = Read("test.jsonl"), before = Read("test.1.jsonl");
    ASSERT_EQ(before.size(), 3);
    ASSERT_EQ(now.size(), 2);
    EXPECT_EQ(before[0]["number"], 3);
    EXPECT_EQ(now[1]["number"], 7);
}

TEST_F(JournalsTest, EveryGameMeasuresItsScenes)
{
    engine::scenes::Load("TestTrack");
    Frames(60);
    engine::scenes::Load("Intro");
    Frames(10);
    const auto entries = Read("telemetry.jsonl");
    const auto names = engine::scenes::Names();
    ASSERT_FALSE(entries.empty());
    EXPECT_EQ(names.at(entries.back()["scene"].get<size_t>() - 1), "TestTrack");
    EXPECT_GE(entries.back()["frames"], 50);
}

TEST_F(JournalsTest, TelemetrySumsUpTheFramesOfAScene)
{
    std::vector<std::string> reports;
    Telemetry().uploaded.Add(nullptr, [&](const std::string& name) { reports.push_back(name); });
    EXPECT_EQ(Telemetry().Start(), "");
    Telemetry().SetScene(2);
    Frames(98);
    runtime->Frame(0.2f);
    runtime->Frame(0.3f);
    Telemetry().SetScene(3);
    EXPECT_TRUE(reports.empty());
    Frames(1);
    EXPECT_EQ(reports.size(), 1);
    auto entry = Read("telemetry.jsonl").at(0);
    EXPECT_EQ(entry["scene"], 2);
    EXPECT_EQ(entry["frames"], 100);
    EXPECT_EQ(entry["median"], 20);
    EXPECT_EQ(entry["slowest percent"], 200);
    EXPECT_EQ(entry["slowest"], 300);
}
