#include "guidance/path_search.h"

#include "traffic/small_town.h"

class PathSearchTest : public SmallTownTest
{
protected:
    city::LanePlace west = Roads().NearestLane({0, 0, 100}, Forward);
    city::LanePlace east = Roads().NearestLane({200, 0, 100}, -Forward);
    std::vector<int> answered;

    // Asked in a row; each notes its number.
    std::vector<PathSearch> Ask(int count)
    {
        std::vector<PathSearch> searches(count);
        for (int i = 0; i < count; ++i)
            searches[i].Ask(west, east, [this, i](const city::Route* way) {
                ASSERT_NE(way, nullptr);
                answered.push_back(i);
            });
        return searches;
    }
};

TEST_F(PathSearchTest, AnswersAFewInEachFrameInTheOrderOfAsking)
{
    const auto searches = Ask(PathSearch::PerFrame + 2);
    EXPECT_TRUE(answered.empty()) << "never while one still asks";
    EXPECT_TRUE(searches[0].IsPending());
    Frames(1);
    ASSERT_EQ(std::ssize(answered), PathSearch::PerFrame);
    EXPECT_FALSE(searches[0].IsPending());
    EXPECT_TRUE(searches.back().IsPending());
    Frames(1);
    EXPECT_EQ(std::ssize(answered), std::ssize(searches));
    EXPECT_TRUE(std::ranges::is_sorted(answered));
}

TEST_F(PathSearchTest, AQuestionGoesWithWhoAskedIt)
{
    {
        auto searches = Ask(20);
        searches[18].Drop();
        searches[17].Ask(west, east, [this](const city::Route*) { answered.push_back(-17); });
        searches.erase(searches.begin(), searches.begin() + 17); // they take nobody's turn
        Frames(1);
        EXPECT_EQ(answered, (std::vector{19, -17}));
    }
    answered.clear();
    Ask(3);
    Frames(3);
    EXPECT_TRUE(answered.empty());
}

TEST_F(PathSearchTest, AnswersWithNoneWhereNothingLeadsOrTheCityHasGone)
{
    int none = 0;
    auto count = [&](const city::Route* way) { none += way == nullptr; };
    PathSearch nowhere, late, fails, after;
    nowhere.Ask(west, {}, count);
    Frames(1);
    EXPECT_EQ(none, 1);

    WriteScene("Empty", R"({"template": "Services"})");
    fails.Ask(west, east, [](const city::Route*) { throw std::runtime_error("a driver who has lost his car"); });
    after.Ask(west, east, [&](const city::Route* way) { none += way != nullptr; });
    Frames(1);
    EXPECT_EQ(none, 2) << "one that fails keeps the others from nothing";
    LoadScene("Empty");
    late.Ask(west, east, count);
    Frames(1);
    EXPECT_EQ(none, 3);
}
