// What happens on the way, driven in the gallery with the player's keys: by somebody who looks, by somebody who doesn't, and by
// one who tries to get around it. Another situation is another row.

#include "core/state/run.h"
#include "engine/core/text.h"
#include "engine/ui/interface.h"
#include "play/level/game_play_manager.h"
#include "support/engine_test.h"
#include "support/newcomer.h"

namespace
{

struct Cheat
{
    const char* name;
    float speed;     // as the speedometer shows it
    float aside;     // metres to the left of his lane
    float stop;      // metres from the situation, where he waits ...
    float waits = 0; // for so many seconds
};

struct Situation
{
    const char* name;
    float speed;     // as usual there
    float stop = -4; // where the careful one waits, metres from the situation to the middle of his car
    Cheat cheat;
};

const Situation situations[] = {
    {"BallAndChild", 40, -6, {"around the child on the opposite lane", 40, 4, 0}},
    {"LevelCrossing", 45, -4, {"after the first tram", 45, 0, -4, 12}},
    {"FallingRocks", 45, -4, {"slowly, between the rocks", 25, 0, 0}},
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

    // From 70 m before the situation to 40 m behind it. He waits where `mustWait` says so.
    void Drive(float speed, float aside, const std::function<bool(float place, const VehicleControl&)>& mustWait)
    {
        Object& situation = *FindObject(fmt::format("/Situations/{}", GetParam().name));
        VehicleControl& car = *GamePlayManager::Instance()->myCar;
        const auto placeOf = [&](float along, float left) { return situation.ToWorld({-left, 0.1f, along}); };
        car.Owner().SetPlace(placeOf(-70, 0), situation.Rotation());
        car.myRigidbody->SetVelocity(situation.Forward() * (speed / ShownSpeed(1)));
        std::vector<Newcomer::Point> way;
        for (float along = -70; along <= 60; along += 1.5f)
        {
            const Vector3 place = placeOf(along, aside * Clamp01((along + 65) / 25));
            way.push_back({{place.x, place.z}, speed});
        }
        Newcomer driver(car, way);
        const auto said = [&](const char* what) {
            const auto text = LocalisableText::CreateLocalised(fmt::format("Situation.{}.{}", GetParam().name, what));
            return ui::Shows(text::ToUpper(text.GetValue(), "en"));
        };
        for (float time = 60, at = -70; time > 0 && at < 40; time -= FrameTime, Frames(1))
        {
            at = situation.ToLocal(car.Owner().Position()).z;
            driver.most = mustWait(at, car) ? 0 : speed;
            driver.Drive();
            isPraised |= said("Kept");
            isBlamed |= said("Broken");
        }
    }
    static int Broken() { return KRVGameConstants::driveResult.Player_noOfRulesNotFollowed; }

    bool isPraised = false, isBlamed = false;
};

}

TEST_P(SituationsTest, PraiseWhoeverWaits)
{
    const Object* line = FindObject(fmt::format("/Situations/{}/Line", GetParam().name));
    Drive(GetParam().speed, 0, [&](float place, const VehicleControl& car) {
        const float way = GetParam().stop - place, speed = car.speed / ShownSpeed(1);
        return line->IsActive() && way > -3 && way < speed * speed / 2 / 3 + 1;
    });
    EXPECT_TRUE(isPraised);
    EXPECT_FALSE(isBlamed);
    EXPECT_EQ(Broken(), 0);
}

TEST_P(SituationsTest, CostAStarWhoeverDrivesOn)
{
    Drive(GetParam().speed, 0, [](float, const VehicleControl&) { return false; });
    EXPECT_TRUE(isBlamed);
    EXPECT_FALSE(isPraised);
    EXPECT_EQ(Broken(), 1);
}

TEST_P(SituationsTest, GiveNothingToWhoeverCheats)
{
    const Cheat& cheat = GetParam().cheat;
    float waited = 0;
    Drive(cheat.speed, cheat.aside, [&](float place, const VehicleControl& car) {
        const float way = cheat.stop - place, speed = car.speed / ShownSpeed(1);
        if (speed < 0.3f && way < 2) waited += FrameTime;
        return waited < cheat.waits && way < speed * speed / 2 / 3 + 1;
    });
    EXPECT_TRUE(isBlamed) << cheat.name;
    EXPECT_FALSE(isPraised) << cheat.name;
}

INSTANTIATE_TEST_SUITE_P(All, SituationsTest, testing::ValuesIn(situations),
                         [](const auto& info) { return std::string(info.param.name); });
