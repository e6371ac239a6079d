// What opens races, and what those pay that the player has paid for.

#include "core/boot/loading_multiple_scenes.h"
#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/core/scene.h"
#include "engine/input/input.h"
#include "engine/net/http.h"
#include "engine/ui/interface.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"
#include "play/results/race_result_panel.h"
#include "races/challenge_data.h"
#include "races/race_mode.h"
#include "races/race_outcome.h"
#include "support/engine_test.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/car_customisation.h"

using namespace KRVGameConstants;

class RaceLadder : public EngineTest
{
};

TEST_F(RaceLadder, OpensTheNextRaceAfterSomeVideosAndNotAgainOnceItIsWon)
{
    scenes::Load("Main_Menu_Day");
    Seconds(0.1f);
    ChallengeData& ladder = *ChallengeData::Instance();
    VideosToUnlockChallengeLevel = 5;
    for (int left : {4, 3, 2})
    {
        EXPECT_FALSE(ladder.UnlockByVideo());
        EXPECT_EQ(ChallengeData::unlock_video_counter, left);
    }
    EXPECT_EQ(ladder.NextRace(), 0);
    EXPECT_TRUE(ladder.UnlockByVideo());
    EXPECT_EQ(ladder.NextRace(), 1);
    EXPECT_EQ(ChallengeData::unlock_video_counter, 5);

    LastPlayedLevelNo = 1;
    LevelController::raceEnded(false);
    EXPECT_EQ(ladder.NextRace(), 1);
    LevelController::raceEnded(true);
    EXPECT_EQ(ladder.NextRace(), 0);
    EXPECT_EQ(ladder.NextRow()->ChallengeLevel, 2);
}

// Cups count for the prizes, too, which may all be paid long before.
TEST_F(RaceLadder, TheLastLessonOpensTheLastRaceAndThenAnyIsOffered)
{
    scenes::Load("Main_Menu_Day");
    Seconds(0.1f);
    ChallengeData& ladder = *ChallengeData::Instance();
    ChallengeData::IsChallengescompleted = true;
    ChallengeLevelNextCounter = ladder.Races() - 1;
    const int last = ladder.NextRow()->CareerLevel;
    for (int lesson = 1; lesson <= last; ++lesson) LevelOf(ChapterMode::Career, lesson)->IsUnlocked = true;
    ladder.IsChallengeAvailable();
    EXPECT_EQ(ladder.NextRace(), 0);
    LevelOf(ChapterMode::Career, last)->StarWon(1, true);
    ladder.IsChallengeAvailable();
    EXPECT_EQ(ladder.NextRace(), ladder.Races());

    LastPlayedLevelNo = ladder.Races();
    LevelController::raceEnded(true);
    EXPECT_FALSE(ladder.UnlockByVideo());
    const int offered = ladder.NextRace();
    EXPECT_GE(offered, 1);
    for (int i = 0; i < 5; ++i) EXPECT_EQ(ladder.NextRace(), offered) << "the card and the garage name the same";
}

TEST_F(RaceLadder, NeverOffersTheSameKindOfStreetsTwice)
{
    const RaceMode& cup = *resources::Load<RaceMode>("RaceMode/RaceMode_1");
    const auto groupOf = [&](int level) {
        return std::ranges::find_if(
                   cup.levelGroups,
                   [&](const LevelGroup& group) { return std::ranges::count(group.LevelList, level) > 0; }) -
               cup.levelGroups.begin();
    };
    for (std::ptrdiff_t i = 0, before = -1; i < 40; ++i)
    {
        const auto now = groupOf(cup.GetNextLevelNumber());
        ASSERT_LT(now, std::ssize(cup.levelGroups));
        EXPECT_NE(std::exchange(before, now), now);
    }
}

TEST_F(RaceLadder, LetsPayForACupAndTellsItsPrizeInTheEnd)
{
    net::SetOnline(true);
    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    ASSERT_TRUE(ui::Press("Menu/Tabs/Challenge"));
    Seconds(0.5f);
    ScoreManager::SetCoinBalance(40);
    ASSERT_TRUE(ui::Press("/Challenge/SundayCup/Enter"));
    Seconds(0.5f);
    EXPECT_TRUE(scenes::IsLoaded("MatchMaking"));
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 0);
    EXPECT_EQ(gameMode, GameMode::Challenge);

    drive::Ended(true);
    const std::string prize = std::to_string(currentRaceModeData->PrizeValue());
    scenes::Load("RaceEnd");
    Seconds(0.5f);
    EXPECT_TRUE(ui::Shows(prize));
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 0) << "the race has paid it";
}

TEST_F(RaceLadder, LetsWhoeverTurnsBackBeforeACupBeginsEnterItAgain)
{
    net::SetOnline(true);
    const auto enter = [this] {
        ASSERT_TRUE(ui::Press("Menu/Tabs/Challenge"));
        Seconds(0.5f);
        ASSERT_TRUE(ui::Press("/Challenge/SundayCup/Enter"));
        Seconds(0.5f);
    };
    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    ScoreManager::SetCoinBalance(40);
    enter();
    ASSERT_TRUE(scenes::IsLoaded("MatchMaking"));
    for (const bool isDown : {true, false}) input::SendKey("Escape", isDown), Frames(2);
    Seconds(0.5f);
    EXPECT_TRUE(scenes::IsLoaded("Challenge_Menu"));
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 0);
    enter();
    ASSERT_TRUE(scenes::IsLoaded("MatchMaking")) << "it is paid";

    while (LoadingMultipleScenes::TakePending().empty()) Frames(1); // behind its card it hasn't begun
    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    enter();
    EXPECT_TRUE(scenes::IsLoaded("MatchMaking")) << "still paid";
}

TEST_F(RaceLadder, FollowsTheCareerAlsoAfterLosses)
{
    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    SelectLevel(ChapterMode::Career, 5)->IsUnlocked = true; // nobody has won the fourth lesson
    EXPECT_EQ(ChallengeData::Instance()->NextRace(), 0);
    ASSERT_TRUE(ui::Press("Menu/Tabs/Challenge"));
    Seconds(0.5f);
    EXPECT_EQ(ChallengeData::Instance()->NextRace(), 1);
}

TEST_F(RaceLadder, LeadsBackWhereTheNetworkIsMissing)
{
    net::SetOnline(false);
    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    levels::Load(Grace_plays + 1, ChapterMode::Challenge);
    Seconds(0.5f);
    EXPECT_TRUE(ui::Press("OkButton"));
    Seconds(0.5f);
    EXPECT_FALSE(scenes::IsLoaded("MatchMaking"));

    net::SetOnline(true); // and is lost while an opponent is looked for
    levels::Load(Grace_plays + 1, ChapterMode::Challenge);
    Seconds(0.5f);
    net::SetOnline(false);
    Seconds(4);
    EXPECT_TRUE(scenes::IsLoaded("MatchMaking"));
    EXPECT_TRUE(ui::Press("OkButton"));
    Seconds(0.5f);
    EXPECT_TRUE(scenes::IsLoaded("Challenge_Menu"));
}

TEST_F(RaceLadder, EndsBeforeTheCarThatWasFaster)
{
    IsCarUnlocked("ts_suv_002") = true;
    drive::Ended(false);
    OpponentCarPrefab = resources::Load<Object>("RaceMode/ts_spt_013");
    scenes::Load("RaceEnd");
    Seconds(0.5f);
    ASSERT_TRUE(ui::Press("/Result/Car/Locked/Garage"));
    Seconds(1);
    EXPECT_TRUE(ui::Shows(GlobalLocalisation::GetTextOrKey("ts_spt_013")));

    IsCarUnlocked("ts_spt_013") = true;
    scenes::Load("RaceEnd");
    Seconds(0.5f);
    EXPECT_EQ(CurrentCar, "ts_suv_002") << "he only had a look";
    EXPECT_TRUE(ui::Press("/Result/Car/Unlocked/Drive"));
    Seconds(0.3f);
    EXPECT_EQ(CurrentCar, "ts_spt_013");
}

TEST_F(RaceLadder, KeepsTheOpponentsCarInTheColourThatWasDrawnForHim)
{
    const auto paintOf = [](const Object& car) {
        for (const auto* renderer : car.GetAllInChildren<MeshRenderer>())
            for (int i = 0; i < renderer->MaterialCount(); ++i)
                if (renderer->SharedMaterial(i)->name == "Paint") return renderer->SharedMaterial(i)->color;
        return Color{};
    };
    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    OpponentCarPrefab = resources::Load<Object>("RaceMode/sq_spt_001");
    const auto record = CarDynamicData::Find("sq_spt_001");
    CarOptions(record).Choose(CustomiseOptions::DECALS, 0); // the player has the same car
    OpponentCarColorNo() = 2;
    drive::Ended(false);
    scenes::Load("RaceEnd");
    Seconds(0.5f);
    EXPECT_EQ(paintOf(CarCustomisation::Instance()->Owner()), record->ColorPricing[2].color);
    EXPECT_EQ(AppliedDecalNumber, 0) << "that isn't the car which he drives";
    const std::string number = CarCustomisation::Instance()->Owner().Find("Number")->Get<MeshRenderer>()->part;
    EXPECT_EQ(number, "OpponentNumber") << "nor has it his number plate";

    const Object& racing = Instantiate(*OpponentCarPrefab);
    Seconds(0.1f);
    EXPECT_EQ(paintOf(racing), record->ColorPricing[2].color);
}

TEST_F(RaceLadder, ShowsExactPercents)
{
    for (int points = 0; points <= 10; ++points) EXPECT_EQ(ScorePercent(points, 10), points * 10);
    EXPECT_EQ(ScorePercent(5, 0), 0);
}
