// What the levels are worth, from their authored data to the store.

#include "content/load_dynamic_data.h"
#include "core/state/level_tables.h"
#include "core/state/remote_values.h"
#include "support/game_test.h"

TEST_F(GameTest, NumbersOfALevelShiftNothingWhereOneIsMissing)
{
    const char* file = "resources/Career_level_data_1_1.json";
    const auto load = [&] { CreateObject("Levels").Add<LoadDynamicData>().LoadValuesOffline(); };
    Write(file, R"({"Version": 1.5, "EXPERT_KeysReward": 6, "1": {"Star_1": "40", "Rules": 2.9},
                    "3": {"Star_1": 7, "Earnings_Multiplier": 1.5}})");
    load();
    const LevelTable<int> stars(ChapterMode::Career, "_star_1"), rules(ChapterMode::Career, "_rules");
    const LevelTable<float> multiplier(ChapterMode::Career, "_multiplier");
    EXPECT_EQ(stars.values.size(), 160u);
    EXPECT_EQ(stars.Of(1, -1), 40);
    EXPECT_EQ(rules.Of(1, -1), 2);
    EXPECT_EQ(stars.Of(3, -1), 7);
    EXPECT_EQ(multiplier.Of(2, -1), 1);
    EXPECT_EQ(multiplier.Of(3, -1), 1.5f);
    EXPECT_EQ(preferences::GetInt("EXPERT_KeysReward"), 6);

    KRVGameConstants::dynamicVersionCampus = 2; // from outside, and newer
    preferences::SetInt("EXPERT_KeysReward", 8);
    load();
    EXPECT_EQ(preferences::GetInt("EXPERT_KeysReward"), 8);
}
