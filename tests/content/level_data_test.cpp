// What the levels are worth, from their authored data to the store.

#include "content/load_dynamic_data.h"
#include "core/state/level_tables.h"
#include "core/state/remote_values.h"
#include "engine/net/http.h"
#include "support/game_test.h"
#include "support/http_server.h"

TEST_F(GameTest, NumbersOfALevelShiftNothingWhereOneIsMissing)
{
    Start(R"("WorldLevelNumbers": [{"Min": 1, "Max": 4}, {"Min": 7, "Max": 7}, {"Min": 5, "Max": 6}])");
    const char* file = "resources/Career_level_data_1_1.json";
    const auto load = [&] { CreateObject("Levels").Add<LoadDynamicData>().LoadValuesOffline(); };
    Write(file, R"({"Version": 1.5, "EXPERT_KeysReward": 6, "Night_KeysReward": 3, "1": {"Star_1": "40", "Rules": 2.9},
                    "3": {"Star_1": 7, "Earnings_Multiplier": 1.5}})");
    load();
    const LevelTable<int> stars(ChapterMode::Career, "_star_1"), rules(ChapterMode::Career, "_rules");
    const LevelTable<float> multiplier(ChapterMode::Career, "_multiplier");
    EXPECT_EQ(stars.values.size(), 4u);
    EXPECT_EQ(stars.Of(1, -1), 40);
    EXPECT_EQ(rules.Of(1, -1), 2);
    EXPECT_EQ(stars.Of(3, -1), 7);
    EXPECT_EQ(multiplier.Of(2, -1), 1);
    EXPECT_EQ(multiplier.Of(3, -1), 1.5f);
    EXPECT_EQ(preferences::GetInt("EXPERT_KeysReward"), 6);
    EXPECT_EQ(preferences::GetInt("Night_KeysReward"), 3);

    KRVGameConstants::dynamicVersionCampus = 2; // from outside, and newer
    preferences::SetInt("EXPERT_KeysReward", 8);
    load();
    EXPECT_EQ(preferences::GetInt("EXPERT_KeysReward"), 8);
}

TEST_F(GameTest, WhatIsWrongInTheLevelDataIsNamed)
{
    Start(R"("WorldLevelNumbers": [{"Min": 1, "Max": 4}, {"Min": 7, "Max": 7}, {"Min": 5, "Max": 6}])");
    const struct
    {
        const char *data, *said;
    } cases[] = {{R"("1": {"Star1": 20})", "1.Star1: there is no such field; did you mean \"Star_1\"?"},
                 {R"("2": {"Rules": "many"})", "2.Rules: expected a number"},
                 {R"("5": {"Rules": 3})", "5: there is no such level, only 1 to 4"},
                 {R"("3": 7)", "3: expected an object"},
                 {R"("NOVICE_KeyReward": 7)", "did you mean \"NOVICE_KeysReward\"?"},
                 {R"("1": {)", "parse error at line 1"}};
    for (const auto& [data, said] : cases)
    {
        Write("resources/Career_level_data_1_1.json", fmt::format(R"({{"Version": 1, {}}})", data));
        resources::UnloadAll();
        log::Capture log;
        LoadDynamicData::LoadValuesOffline();
        EXPECT_EQ(log.Count(log::Level::Error), 1) << data;
        EXPECT_TRUE(log.Contains(said)) << data << ": " << (log.Lines().empty() ? "" : log.Lines().back().text);
    }
}

TEST_F(GameTest, LevelDataFromOutsideTakesThePlaceOfWhatShips)
{
    Start(R"("WorldLevelNumbers": [{"Min": 1, "Max": 4}, {"Min": 7, "Max": 7}, {"Min": 5, "Max": 6}])");
    Write("resources/Career_level_data_1_1.json", R"({"Version": 1, "1": {"Star_1": 40}})");
    HttpServer server;
    net::SetOnline(true);
    preferences::SetText("CampusLevelDataURL", server.Address("/levels.json"));
    auto& data = CreateObject("Levels").Add<LoadDynamicData>();
    for (const auto& [answer, stars] : {std::pair{R"({"Version": 1, "1": {"Star_1": 55}})", 55}, {"<html>", 40}})
    {
        server.answers["/levels.json"] = {.body = answer};
        const auto requests = server.Requests().size();
        data.LoadValuesOnline_CDN();
        const auto isThere = [&] { return LevelTable<int>(ChapterMode::Career, "_star_1").Of(1, -1) == stars; };
        for (int i = 0; i < 500 && !isThere(); ++i)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(4));
            Frames(1);
        }
        EXPECT_TRUE(isThere()) << answer;
        EXPECT_EQ(server.Requests().size(), requests + 1);
    }
}
