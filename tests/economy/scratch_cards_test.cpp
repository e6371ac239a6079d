// What scratch cards hold, over many of them, and when the next one comes.

#include "core/state/room_settings.h"
#include "economy/scratch/probability_manager.h"
#include "economy/scratch/scratch_cards.h"
#include "support/engine_test.h"

#include <map>

using namespace std::chrono_literals;

namespace
{

class ScratchCardsTest : public EngineTest
{
};

std::string Table(int places, int prizes, const std::string& more = "")
{
    std::string items;
    for (int i = 1; i <= prizes; ++i)
        items += fmt::format(R"({}"{}": {{"name": "Coins{}", "probability": {}, "value": {}, "label": "",
                                "isImageOnly": false, "isTextOnly": false, "isComposite": true}})",
                             i > 1 ? "," : "", i, i, i == 6 ? 5 : 0, i);
    return fmt::format(R"({{"scratchdata": {{"totalcardstodisplay": {}, "items": {{{}{}}}}}}})", places, items, more);
}

}

TEST_F(ScratchCardsTest, HoldWhatTheirTableSaysThreeTimes)
{
    const ProbabilityManager prizes;
    std::map<std::string, int> won;
    for (int i = 0; i < 10000; ++i)
    {
        const PrizeItem& prize = prizes.GeneratePrize();
        won[prize.prizeName] += 1;
        std::map<std::string, int> seen;
        for (const PrizeItem* place : prizes.GenerateFill(prize)) seen[place->prizeName] += 1;
        int places = 0;
        for (const auto& [name, count] : seen)
        {
            places += count;
            ASSERT_EQ(count == 3, name == prize.prizeName) << name;
            ASSERT_LE(count, 3);
        }
        ASSERT_EQ(places, 12);
    }
    const std::map<std::string, int> expected{{"Coins1", 3000},     {"Coins2", 2500},    {"Coins3", 800},
                                              {"blueprint1", 1500}, {"blueprint3", 700}, {"FreeScratch", 1500}};
    EXPECT_EQ(won.size(), expected.size());
    for (const auto& [name, count] : expected) EXPECT_NEAR(won[name], count, 180) << name;
}

TEST_F(ScratchCardsTest, ATableFromAfarCountsOnlyWhereACardCanBeMadeOfIt)
{
    const struct
    {
        std::string table;
        bool isTaken;
    } cases[] = {{Table(12, 6), true},
                 {Table(13, 6), true},
                 {Table(14, 6), false}, // there are only ten others
                 {Table(2, 6), false},
                 {Table(12, 5), false},
                 {Table(12, 6, R"(, "7": {"name": "Coins1"})"), false},
                 {R"({"scratchdata": {"totalcardstodisplay": 12, "items": [1, 2, 3, 4, 5, 6]}})", false},
                 {"no table", false}};
    for (const auto& c : cases)
    {
        ScratchCardVariables::ScratchCardRewardData = c.table;
        const ProbabilityManager prizes;
        EXPECT_EQ(prizes.Find("Coins6") != nullptr, c.isTaken) << c.table;
        if (!c.isTaken) continue;
        EXPECT_EQ(prizes.GeneratePrize().prizeName, "Coins6") << "the only one with a weight";
    }
}

TEST_F(ScratchCardsTest, TheNextOneComesAfterAWaitThatOutlivesTheGame)
{
    using namespace scratch_cards;
    const dates::Time noon = dates::FromIsoText("2026-12-24T12:00:00").value();
    time::SetDate(noon);
    ScratchCardVariables::ScratchCardAvalableInterval = 20;
    EXPECT_TRUE(HasCard());
    UseCard();
    EXPECT_FALSE(HasCard());
    Restart();
    time::SetDate(noon + 19min);
    EXPECT_FALSE(HasCard());
    EXPECT_EQ(Left(), 1min);
    time::SetDate(noon - 24h); // turning the clock back makes it no longer than it was
    EXPECT_FALSE(HasCard());
    EXPECT_EQ(Left(), 20min);
    time::SetDate(noon - 24h + 20min);
    EXPECT_TRUE(HasCard());

    UseCard();
    preferences::SetText("scratch_startTime", "some time ago"); // damaged: from now on
    EXPECT_FALSE(HasCard());
    time::SetDate(noon - 24h + 41min);
    EXPECT_TRUE(HasCard());

    ScratchCardsAvailableCount = 1; // bought meanwhile
    UseCard();
    EXPECT_TRUE(HasCard()) << "the one that he has waited for";
    UseCard();
    EXPECT_FALSE(HasCard());
}
