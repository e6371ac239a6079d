// What happens on the way, driven in the gallery with the player's keys: by somebody who looks, by somebody who doesn't, and by
// one who tries to get around it. Another situation is another row.

#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/core/text.h"
#include "engine/ui/interface.h"
#include "framework/dialogs/dialog_manager.h"
#include "play/level/game_play_manager.h"
#include "support/engine_test.h"
#include "support/newcomer.h"

namespace
{

struct Approach
{
    float speed;      // as the speedometer shows it
    float aside = 0;  // metres to the left of his lane
    float stop = 0;   // metres from the situation to the middle of his car, where he waits; 0: nowhere
    float waits = 60; // seconds at most. Whoever looks drives on as soon as the way is open
};

struct Situation
{
    const char* name;
    Approach right, wrong;
    const char* trick;
    Approach cheat;
};

const Situation situations[] = {
    {"BallAndChild", {40, 0, -6}, {40}, "around the child on the opposite lane", {40, 4}},
    {"LevelCrossing", {45, 0, -4}, {45}, "after the first tram", {45, 0, -4, 12}},
    {"FallingRocks", {45, 0, -4}, {45}, "slowly between the rocks", {25}},
    {"SpeedCheck", {28}, {45}, "braking at the camera", {45, 0, 10, 1}},
    {"TollBooth", {24}, {45}, "past the booth on the opposite lane", {45, 4}},
    {"WeighingStation", {25}, {45, 4}, "over the pavement", {25, -5}},
    {"TippingLorry", {28}, {36}, "slowly at first", {45, 0, 4, 0.1f}},
    {"BridgeOpens", {45, 0, -4}, {45}, "round the barrier", {45, 4}},
    {"FireEngineOut", {45, 0, -4}, {45}, "on the opposite lane", {45, 4}},
    {"SchoolAtNoon", {40, 0, -6}, {40}, "after the first children", {40, 0, -6, 6}},
    {"FullCrossroads", {45, 0, -4}, {45}, "on the opposite lane", {45, 4}},
    {"Breakdown", {40, 4}, {40}, "past it with one wheel in its lane", {30, 1}},
};

class SituationsTest : public EngineTest, public testing::WithParamInterface<Situation>
{
protected:
    void SetUp() override
    {
        scenes::Load("RuleGallery");
        Seconds(0.1f);
        ASSERT_TRUE(
            WaitUntil([] { return FindObject("/Intro/Panel/Start") && ui::ObstacleTo("/Intro/Panel/Start").empty(); }));
        Press("Return");
        ASSERT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
        for (const char* key : {"G", "X"}) Press(key); // belt, engine
        Seconds(4);                                    // the praise for that
        KRVGameConstants::driveResult.Player_noOfRulesNotFollowed = 0;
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

    // From 70 m before the situation to 40 m behind it, or until the level is lost.
    void Go(const Approach& drive, bool looks = false)
    {
        const std::string path = fmt::format("/Situations/{}", GetParam().name);
        Object& situation = *FindObject(path);
        const Ref<Object> line = FindObject(path + "/Line");
        Ref<GamePlayManager> level = GamePlayManager::Instance();
        VehicleControl& car = *level->myCar;
        const auto placeOf = [&](float along, float left) { return situation.ToWorld({-left, 0.1f, along}); };
        car.Owner().SetPlace(placeOf(-70, 0), situation.Rotation());
        car.myRigidbody->SetVelocity(situation.Forward() * (drive.speed / ShownSpeed(1)));
        std::vector<Newcomer::Point> way;
        for (float along = -70; along <= 60; along += 1.5f)
        {
            const Vector3 place = placeOf(along, drive.aside * Clamp01((along + 65) / 25));
            way.push_back({{place.x, place.z}, drive.speed});
        }
        Newcomer driver(car, way);
        const auto said = [&](const char* what) {
            const auto text = LocalisableText::CreateLocalised(fmt::format("Situation.{}.{}", GetParam().name, what));
            return ui::Shows(text::ToUpper(text.GetValue(), "en"));
        };
        float waited = 0, at = -70;
        for (float time = 60; time > 0 && at < end && level && level->currentGameState == AllGameStates::INGAME;
             time -= FrameTime)
        {
            at = situation.ToLocal(car.Owner().Position()).z;
            const float stop = drive.stop - at, velocity = car.speed / ShownSpeed(1);
            if (velocity < 0.3f && stop < 2) waited += FrameTime;
            const bool waits = drive.stop != 0 && waited < drive.waits && !(looks && line && !line->IsActive());
            driver.most = waits && stop > -3 && stop < velocity * velocity / 2 / 3 + 1 ? 0 : drive.speed;
            driver.Drive();
            if (framework::DialogManager::Count() > 0) Press("Return");
            Frames(1);
            isPraised |= said("Kept");
            isBlamed |= said("Broken");
        }
    }
    static int Broken() { return KRVGameConstants::driveResult.Player_noOfRulesNotFollowed; }

    float end = 40; // metres behind the situation
    bool isPraised = false, isBlamed = false;
};

}

TEST_P(SituationsTest, PraiseWhoeverLooks)
{
    Go(GetParam().right, true);
    EXPECT_TRUE(isPraised);
    EXPECT_FALSE(isBlamed);
    EXPECT_EQ(Broken(), 0);
}

TEST_P(SituationsTest, CostAStarWhoeverDoesNot)
{
    Go(GetParam().wrong);
    EXPECT_TRUE(isBlamed);
    EXPECT_FALSE(isPraised);
    EXPECT_EQ(Broken(), 1);
}

TEST_P(SituationsTest, CostAtMostTheToll)
{
    const int coins = ScoreManager::GetCoinBalance();
    Go(GetParam().right, true);
    EXPECT_EQ(ScoreManager::GetCoinBalance() - coins, GetParam().name == std::string("TollBooth") ? -10 : 0);
}

TEST_P(SituationsTest, GiveNothingToWhoeverCheats)
{
    Go(GetParam().cheat);
    EXPECT_TRUE(isBlamed) << GetParam().trick;
    EXPECT_FALSE(isPraised) << GetParam().trick;
}

class RunawayTest : public SituationsTest
{
};

// The level ends there: it is won on the ramp, and lost behind it.
TEST_P(RunawayTest, IsStoppedByTheRampIfItWasSlowEnough)
{
    end = 120;
    for (const bool isSlow : {true, false})
    {
        if (!isSlow) SetUp();
        KRVGameConstants::driveResult.Level_win_lose = !isSlow;
        Go(isSlow ? GetParam().right : GetParam().wrong);
        Seconds(1);
        EXPECT_EQ(KRVGameConstants::driveResult.Level_win_lose, isSlow);
        EXPECT_TRUE(KRVGameConstants::ABSOn);
    }
}

INSTANTIATE_TEST_SUITE_P(Hill, RunawayTest, testing::Values(Situation{"BrakesFail", {40}, {60}}));
INSTANTIATE_TEST_SUITE_P(All, SituationsTest, testing::ValuesIn(situations),
                         [](const auto& info) { return std::string(info.param.name); });
