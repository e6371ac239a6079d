#include "core/state/cars.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/ui/interface.h"
#include "races/multiplayer_ai_spawner.h"
#include "support/engine_test.h"
#include "support/lesson_driver.h"

#include <cstdlib>
#include <fstream>

using namespace KRVGameConstants;

class TuneRaces : public EngineTest, public testing::WithParamInterface<int>
{
protected:
    void Begin(int level)
    {
        chapterMode = ChapterMode::Challenge;
        OpponentCarPrefab = nullptr;
        driveResult = {};
        scenes::Load(fmt::format("Level_{}", level));
        Seconds(0.1f);
        ASSERT_TRUE(
            WaitUntil([] { return FindObject("/Intro/Panel/Start") && ui::ObstacleTo("/Intro/Panel/Start").empty(); }));
        Press("Return");
        ASSERT_TRUE(WaitUntil([] { return GamePlayManager::Instance()->currentGameState == AllGameStates::INGAME; }));
    }
    void Press(const char* key)
    {
        for (const bool isDown : {true, false}) input::SendKey(key, isDown), Frames(2);
    }
    bool WaitUntil(const std::function<bool()>& isSo)
    {
        for (float most = 20; most > 0 && !isSo(); most -= FrameTime) Frames(1);
        return isSo();
    }
};

TEST_P(TuneRaces, Opponent)
{
    Begin(GetParam());
    const auto race = MultiplayerAISpawner::Instance();
    ASSERT_TRUE(race && race->SpawnedAICar);
    std::string line = fmt::format("{} opponent", GetParam());
    const char* one = std::getenv("ONLY");
    const float factor = one ? std::atof(one) : 1;
    race->SpawnedAICar->vehicle.topSpeed *= factor;
    race->SpawnedAICar->ResetTopSpeed();
    float time = 0;
    bool said = false;
    std::string where;
    {
        const Vector3 p = race->SpawnedAICar->Owner().Position(), q = race->Owner().Position();
        where += fmt::format(" START {:.0f},{:.0f} {:.0f},{:.0f} {}", p.x, p.z, q.x, q.z, race->Owner().Path());
    }
    for (; time < 240 && driveResult.AIFinishTime.count() == 0; time += FrameTime)
    {
        Frames(1);
        if (race->SpawnedAICar->Driver() && race->SpawnedAICar->Driver()->stood < 0.1f) said = false;
        if (race->SpawnedAICar->Driver() && race->SpawnedAICar->Driver()->stood > 1 && !std::exchange(said, true))
            where += fmt::format(" stands {:.0f},{:.0f} {}", race->SpawnedAICar->Owner().Position().x, race->SpawnedAICar->Owner().Position().z, (int)race->SpawnedAICar->Driver()->reason);
        if (static_cast<int>(time / 10) != static_cast<int>((time + FrameTime) / 10))
        {
            const Vector3 p = race->SpawnedAICar->Owner().Position();
            where += fmt::format(" {:.0f},{:.0f}", p.x, p.z);
        }
    }
    std::ofstream("/tmp/races/tune.txt", std::ios::app)
        << fmt::format("{} opponent factor {} top {:.1f} time {:.1f} points {}{}\n", GetParam(), factor,
                       race->SpawnedAICar->vehicle.topSpeed, time, ScoreManager::GetAIPointsBalance(), where);
}

TEST_P(TuneRaces, Player)
{
    Begin(GetParam());
    ASSERT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
    for (const char* key : {"G", "X"}) Press(key);
    LessonDriver driver({.hurry = 1, .cornering = 4, .braking = 3.5f});
    float time = 0;
    std::string where;
    const VehicleControl& car = *GamePlayManager::Instance()->myCar;
    bool slow = false;
    float since = 0;
    for (; time < 240 && driver.Drive() && driveResult.PlayerFinishTime.count() == 0; time += FrameTime)
    {
        Frames(1);
        const bool isSlow = car.speed < 12;
        if (isSlow != slow)
        {
            if (isSlow) since = time;
            else where += fmt::format(" slow {:.0f}s at {:.0f},{:.0f}", time - since, car.Owner().Position().x, car.Owner().Position().z);
            slow = isSlow;
        }
    }
    where += driver.Tell();
    std::ofstream("/tmp/races/tune.txt", std::ios::app)
        << fmt::format("{} player time {:.1f} points {} {}\n", GetParam(), time,
                       ScoreManager::GetPlayerPointsBalance(), where);
}

INSTANTIATE_TEST_SUITE_P(Race, TuneRaces, testing::Range(161, 201));
