// Lessons about what happens on the way, driven among people and cars by drivers that know no more than they see: one that waits two
// metres behind what stands there, and sets off when it is gone, has done nothing wrong.
#include "core/state/drive_result.h"
#include "engine/core/text.h"
#include "framework/dialogs/dialog_manager.h"
#include "rules/zones/judge.h"
#include "support/lesson_driver.h"
#include "support/started_level.h"

namespace
{

class BySight : public StartedLevel, public testing::WithParamInterface<int>
{
protected:
    // How often the driver was told why, over the picture of it. From then on it may have other habits.
    int Drive(const DrivingHabits& habits, const DrivingHabits& wiser)
    {
        StartLevel(fmt::format("Level_{}", GetParam()));
        drive::Begin();
        int told = 0;
        std::optional<LessonDriver> driver(habits);
        for (float time = 0; time < 240 && driver->Drive(); time += FrameTime)
        {
            Frames(1);
            if (framework::DialogManager::Count() == 0) continue;
            ++told;
            Press("Return");
            Seconds(0.5f);
            where += driver->Tell() + "\n";
            const auto level = GamePlayManager::Instance();
            if (!level || level->currentGameState != AllGameStates::INGAME) return told;
            driver.emplace(wiser); // the car stands before it again
        }
        where += driver->Tell();
        Frames(3);
        return told;
    }
    std::string where;
    const DrivingHabits Careful{.gap = 2};
    const DrivingHabits Hasty{.hurry = 1, .cornering = 2.6f, .braking = 4.5f, .waits = 0.2f, .gap = 2};
};

}

TEST_P(BySight, WhoeverWaitsWinsAllStars)
{
    EXPECT_EQ(Drive(Careful, Careful), 0) << where;
    EXPECT_EQ(KRVGameConstants::driveResult.currentStarCount, 3) << where;
}

// Crossing, joining, coming towards the car, and rails.
INSTANTIATE_TEST_SUITE_P(Level, BySight, testing::Values(22, 23, 25, 32, 38, 77, 83),
                         [](const auto& info) { return std::to_string(info.param); });

class SecondChance : public BySight
{
};

TEST_P(SecondChance, IsEnoughForWhoeverLearns)
{
    EXPECT_EQ(Drive(Hasty, {.gap = 3}), 1) << where;
    EXPECT_TRUE(KRVGameConstants::driveResult.Level_win_lose) << where;
    EXPECT_EQ(KRVGameConstants::driveResult.currentStarCount, 2) << where;
}

TEST_P(SecondChance, IsTheLastOne)
{
    EXPECT_EQ(Drive(Hasty, Hasty), 2) << where;
    EXPECT_FALSE(KRVGameConstants::driveResult.Level_win_lose);
    EXPECT_TRUE(judge::hasLostLevel);
}

class MissedTurn : public StartedLevel, public testing::WithParamInterface<std::pair<const char*, const char*>>
{
};

// Such as past a situation: nobody sees the place behind it that the arrows lead to.
TEST_P(MissedTurn, IsNamed)
{
    const auto [level, goalName] = GetParam();
    StartLevel(level);
    Seconds(3); // the arrows are there
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    Object& car = GamePlayManager::Instance()->myCar->Owner();
    const Object& goal = *FindObject(goalName);
    const city::LanePlace place = roads.NearestLane(goal.Position(), goal.Forward());
    const city::LanePlace past = roads.Ahead(place, 40);
    car.SetPlace(roads.PositionOf(past) + Up * 0.3f, LookRotation(roads.WayOf(past)));
    const std::string told = text::ToUpper(LocalisableText::CreateLocalised("Rules.Missed").FormatValue(), "en");
    EXPECT_TRUE(WaitUntil([&] { return ui::Shows(told); })) << told;
}

// Not before the corner: there the arrows lead round the block.
TEST_F(StartedLevel, ASpotIsAnnouncedOnceTheRoadLeadsStraightToIt)
{
    StartLevel("Level_7");
    Object& car = GamePlayManager::Instance()->myCar->Owner();
    const std::string told = text::ToUpper(GlobalLocalisation::GetTextOrKey("Goal.SpotRight"), "en");
    const auto isTold = [&](Vector3 from, float heading) {
        car.SetPlace(from, Vector3(0, heading, 0));
        Seconds(1);
        return ui::Shows(told);
    };
    Seconds(5); // the praise for belt and engine
    EXPECT_FALSE(isTold({-200, 0.1f, -267}, 90));
    EXPECT_TRUE(isTold({-180, 0.1f, -250}, 0));
}

INSTANTIATE_TEST_SUITE_P(Level, MissedTurn,
                         testing::Values(std::pair("Level_3", "/Goals/Crossed"),
                                         std::pair("Level_23", "/PastDuckFamily")),
                         [](const auto& info) { return std::string(info.param.first); });
INSTANTIATE_TEST_SUITE_P(Level, SecondChance, testing::Values(23, 25, 32),
                         [](const auto& info) { return std::to_string(info.param); });
