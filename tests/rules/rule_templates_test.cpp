// The player's car is driven through each of the rules that authors place: as it should be, and not.

#include "economy/score_manager.h"
#include "rules/instructor/advice.h"
#include "rules/zones/judge.h"
#include "rules/zones/keep_out.h"
#include "rules/zones/speed_limits.h"
#include "support/running_level.h"
#include "support/texts.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{

enum class Blinker { None, Left, Right };

struct Drive
{
    struct Point // of the way; the car begins at the first, and rests where the speed is 0
    {
        float x, z, speed;
    };

    const char* rule; // stands at 0, 0 and looks along z
    std::vector<Point> way;
    int coins = 0, broken = 0;
    std::string told;
    int sign = 0;
    Blinker blinker = Blinker::None;
};

class RuleTemplatesTest : public EngineTest
{
protected:
    RuleTemplatesTest()
    {
        Instantiate(*resources::Load<Object>("GameManager")); // has the wallet
        level.currentDamage = level.maxDamage;
        Object& ground = CreateObject("Ground");
        ground.SetPosition({0, -0.5f, 0});
        ground.Add<BoxCollider>().size = {1000, 1, 1000};
    }

    void Try(const Drive& drive)
    {
        Object& rule =
            Instantiate(*resources::Load<Object>(std::string("Rules/") + drive.rule), nullptr, [&](Object& one) {
                if (drive.sign) one.Get<SpeedCollider>()->speed = drive.sign;
            });
        judge::ForgetDeeds();
        hud.told = "";
        const int coins = ScoreManager::GetCoinBalance();
        Follow(drive.way, drive.blinker);

        const auto& end = drive.way.back();
        const std::string name = fmt::format("{} to {} {} at {}", drive.rule, end.x, end.z, end.speed);
        EXPECT_EQ(ScoreManager::GetCoinBalance() - coins, drive.coins) << name;
        EXPECT_EQ(judge::deeds.size(), drive.broken) << name;
        EXPECT_EQ(hud.told, drive.told.empty() ? "" : Said(drive.told) + " ") << name;
        Destroy(&rule);
        Frames(1);
    }

    void Follow(const std::vector<Drive::Point>& way, Blinker blinker)
    {
        const Vector3 begin(way[0].x, 0, way[0].z);
        Object& object = Instantiate(*resources::Load<Object>("CarsPrefab/ts_suv_002"), begin,
                                     Vector3(0, HeadingTo(begin, way[1]), 0));
        VehicleControl& car = *object.Get<VehicleControl>();
        level.myCar = car;
        level.currentGameState = AllGameStates::WAITING;
        Seconds(1);
        level.currentGameState = AllGameStates::PAUSED; // it drives, and bumps tell nothing
        if (blinker != Blinker::None)
            blinker == Blinker::Left ? car.StartLeftBlinker(true) : car.StartRightBlinker(true);
        float patience = 60;
        for (size_t next = 1; next < way.size() && patience > 0; patience -= FrameTime, Frames(1))
        {
            const Drive::Point& to = way[next];
            const float apart = glm::distance(Vector2(object.Position().x, object.Position().z), Vector2(to.x, to.z));
            const float wanted = to.speed > 0 ? to.speed : Clamp(apart * 2 - 1, 0.0f, 30.0f);
            car.CarSteer(Clamp(DeltaAngle(object.Angles().y, HeadingTo(object.Position(), to)) / 15, -1.0f, 1.0f));
            car.CarAccelForward(Clamp((wanted - car.speed) / 4, 0.0f, 1.0f));
            car.CarAccelBack(car.speed > wanted + 1 ? -1 : 0);
            if (to.speed > 0 ? apart < 2.5f : car.speed < 1 && apart < 3) ++next;
        }
        EXPECT_GT(patience, 0);
        Destroy(&object);
        Frames(1);
    }
    static float HeadingTo(Vector3 from, const Drive::Point& to)
    {
        return glm::degrees(std::atan2(to.x - from.x, to.z - from.z));
    }

    RunningLevel& level = CreateObject("Level").Add<RunningLevel>();
    WrittenHud& hud = CreateObject("Hud").Add<WrittenHud>();
};

}

TEST_F(RuleTemplatesTest, SignsPayWhoeverStopsAndCountWhoeverDoesNot)
{
    const Drive drives[] = {
        {"StopSign", {{0, -40, 0}, {0, -2.5f, 0}, {0, 20, 25}}, 20, 0, "Stop sign followed!"},
        {"StopSign", {{0, -40, 0}, {0, -7, 0}, {0, 20, 25}}, 20, 0, "Stop sign followed!"},    // a little early
        {"StopSign", {{0, -40, 0}, {0, -0.5f, 0}, {0, 20, 25}}, 20, 0, "Stop sign followed!"}, // and late
        {"StopSign", {{0, -40, 0}, {0, 1.2f, 0}, {0, 20, 25}}, 0, 0, "Rules.StopSign.Late"},   // too late
        {"StopSign", {{0, -40, 0}, {0, 20, 10}}, 0, 1, "Rules.StopSign.Broken"},
        {"StopSign", {{0, -40, 0}, {0, -20, 0}, {0, 20, 20}}, 0, 1, "Rules.StopSign.Early"},
        {"StopSign", {{0, -20, 0}, {0, 20, 20}}, 0, 1, "Rules.StopSign.Broken"}, // begins there, and hasn't stopped
        {"StopSign", {{0, 30, 0}, {0, -30, 20}}},                                // from behind there is no sign
        {"StopSign", {{-20, 17.6f, 0}, {8, -10.4f, 20}}}, // nor out of the junction, across the corner
        {"YieldSign", {{0, -50, 0}, {0, -20, 40}, {0, -4, 15}, {0, 20, 30}}, 20, 0, "Yield sign followed!"},
        {"YieldSign", {{0, -50, 0}, {0, -4, 0}}}, // nobody has been let go first yet
        {"YieldSign", {{0, -50, 0}, {0, 20, 35}}, 0, 1, "Rules.YieldSign.Broken"},
        {"YieldSign", {{0, -10, 0}, {0, 20, 15}}}, // begins there, and hasn't slowed down for it
        {"SignalStopLine", {{0, -40, 0}, {0, -2.5f, 0}, {0, 20, 25}}, 20, 0, "Signal followed!"},
        {"SignalStopLine", {{0, -40, 0}, {0, 20, 30}}, 0, 1, "Signal not followed!"},
        {"ExamStopSign", {{0, -40, 0}, {0, -2.5f, 0}, {0, 20, 25}}},
    };
    for (const Drive& drive : drives) Try(drive);
    EXPECT_TRUE(level.IsUndecided());
    Try({"ExamStopSign", {{0, -40, 0}, {0, 20, 10}}});
    EXPECT_EQ(level.currentGameState, AllGameStates::GAMELOSE);
}

TEST_F(RuleTemplatesTest, WhoeverStoppedTooEarlyIsJudgedAnewTheNextTime)
{
    Object& sign = Instantiate(*resources::Load<Object>("Rules/StopSign"));
    Follow({{0, -40, 0}, {0, -20, 0}, {0, 20, 20}}, Blinker::None);
    EXPECT_EQ(std::exchange(hud.told, ""), Said("Rules.StopSign.Early") + " ");
    sign.Find("Zones/Line")->Get<KeepOut>()->JudgeAnew();
    sign.Find("Zones")->SetActive(true);
    Follow({{0, -40, 0}, {0, 20, 20}}, Blinker::None);
    EXPECT_EQ(hud.told, Said("Rules.StopSign.Broken") + " ");
}

TEST_F(RuleTemplatesTest, TheNumberOnTheSignIsThatOfTheSpeedometer)
{
    const Drive drives[] = {
        {"SpeedLimit", {{0, -80, 0}, {0, 60, 53}}}, // a tenth is forgiven
        {"SpeedLimit", {{0, -80, 0}, {0, 60, 58}}, 0, 1, "Speed limit exceeded!"},
        {"SpeedLimit", {{0, -40, 0}, {0, 60, 31}}, 0, 0, "", 30},
        {"SpeedLimit", {{0, -40, 0}, {0, 60, 35}}, 0, 1, "Speed limit exceeded!", 30},
        {"SpeedLimit", {{0, -80, 0}, {0, 15, 31}, {0, 60, 20}}, 0, 0, "", 20}, // he brakes once he is past it
        {"SpeedLimit", {{0, -80, 0}, {0, 60, 31}}, 0, 1, "Speed limit exceeded!", 20},
        {"MinimumSpeed", {{0, -5, 0}, {0, 90, 32}}}, // there is room to get faster
        {"MinimumSpeed", {{0, -40, 0}, {0, 90, 25}}, 0, 1, "Rules.Speed.TooSlow"},
        {"SchoolZone", {{0, -40, 0}, {0, 60, 40}}, 0, 1, "Speed limit not followed!"},
        {"BridgeLimit", {{0, -80, 0}, {0, 80, 50}}, 0, 0, "YOU KEPT TO THE LIMIT!"},
        {"BridgeLimit", {{0, -80, 0}, {0, 80, 58}}, 0, 1, "Maintain the speed limit! SPEED LIMIT EXCEEDED!"},
        {"BridgeLimit",
         {{0, -80, 0}, {0, 15, 57}, {0, 80, 48}},
         0,
         0,
         "Maintain the speed limit! YOU KEPT TO THE LIMIT!"},
        {"SpeedRange", {{0, -40, 0}, {0, 160, 53}}},
        {"SpeedRange", {{0, -40, 0}, {0, 160, 42}}, 0, 1, "Drive between 50 and 100 here!"},
        {"SlowStreet", {{0, -10, 0}, {0, 60, 40}}},
    };
    for (const Drive& drive : drives) Try(drive);

    Try({"SpeedLimit", {{0, -40, 0}, {0, 60, 35}}, 0, 1, "Speed limit exceeded!", 30});
    EXPECT_EQ(Advice(judge::deeds.back()).sign, resources::Load<Sprite>("Pictures/Signs/Speed30"));
}

TEST_F(RuleTemplatesTest, LanesAreDrivenTheRightWay)
{
    const std::string overtaking = "Overtaking not allowed on this road!";
    const Drive drives[] = {
        {"OneWayStreet", {{0, -40, 0}, {0, 30, 30}}},
        {"OneWayStreet", {{0, 30, 0}, {0, -30, 30}}, 0, 1, "Rules.OneWay"},
        {"DoubleLine", {{0, -30, 0}, {0, 60, 40}}},
        {"DoubleLine", {{0, -30, 0}, {0, 5, 30}, {-4, 20, 30}, {-4, 30, 30}, {0, 55, 30}}, 0, 1, overtaking},
        {"DoubleLine", {{-4, 80, 0}, {-4, -20, 40}}}, // towards it
        {"KeepRight", {{-4, -30, 0}, {-4, 20, 30}}, 0, 1, "Keep right not followed!"},
        {"WrongSide", {{-4, -30, 0}, {-4, 60, 30}}, 0, 0, "Rules.WrongSide"},
        {"WrongSide", {{-4, 70, 0}, {-4, -20, 30}}},
        {"WrongSide", {{0, -30, 0}, {0, 60, 30}}},
    };
    for (const Drive& drive : drives) Try(drive);
}

TEST_F(RuleTemplatesTest, SomePlacesAreNotForEverybodyOrNotForLong)
{
    const std::string truck = "MAINTAIN DISTANCE FROM THE Truck!";
    const Drive drives[] = {
        {"CarPoolLane", {{0, -20, 0}, {0, 60, 30}}, 0, 1, "Maintain HOVL"},
        {"NoParking", {{0, -20, 0}, {0, 40, 10}}},
        {"FireStationExit", {{0, -20, 0}, {0, 20, 10}}},
        {"KeepDistance", {{0, -40, 0}, {0, 20, 35}}, 0, 0, truck},
        {"KeepDistance", {{0, -20, 0}, {0, 20, 8}}, 0, 0, truck + " " + truck}, // still there after two seconds
        {"MakeWay", {{10, 8, 0}, {-10, 8, 20}}},
        {"MakeWay", {{0, -10, 0}, {0, 30, 15}}, 0, 0, "Make way for the emergency vehicle!"},
        {"KeepAway", {{0, -20, 0}, {0, 20, 20}}, 0, 0, "KEEP YOUR DISTANCE!"},
        {"LoadingZone", {{0, -20, 0}, {0, 30, 15}}},
        {"RestrictedArea", {{0, -20, 0}, {0, -1, 0}}, 0, 0, "Rules.Closed"},
        {"RoadWorks", {{0, -20, 0}, {0, 70, 30}}},
        {"RoadWorks", {{0, -20, 0}, {0, 70, 40}}, 0, 1, "Rules.Speed.RoadWorks"},
        {"KeepClear", {{0, -20, 0}, {0, 20, 10}}},
        {"KeepClear", {{0, -20, 0}, {0, 0, 0}, {0, 20, 10}}, 0, 1, "Don't block the box!"},
        {"NotThisWay", {{0, -20, 0}, {0, 20, 20}}, 0, 0, "Rules.NotThisWay"},
        {"SignFollowed", {{0, -20, 0}, {0, 60, 30}}, 0, 0, "ROAD SIGN FOLLOWED!"},
    };
    for (const Drive& drive : drives) Try(drive);
}

TEST_F(RuleTemplatesTest, ForbiddenTurnsAreSeenOnlyFromTheirLane)
{
    const std::string broken = "Turn restrictions not followed!";
    // The stop line is 15.7 m from the middle of the crossing, which is at -2, 15.7.
    const std::vector<Drive::Point> left = {{0, -20, 0}, {0, 9, 15}, {-2, 15, 12}, {-6, 17.7f, 12}, {-30, 17.7f, 20}},
                                    right = {{0, -20, 0}, {0, 7, 15}, {1.5f, 12, 10}, {6, 13.7f, 12}, {30, 13.7f, 20}},
                                    ahead = {{0, -20, 0}, {0, 45, 30}},
                                    back = {{0, -20, 0}, {0, 5, 15},  {4, 12, 10}, {4, 18, 8},  {0, 24, 8},
                                            {-6, 24, 8}, {-9, 18, 8}, {-8, 10, 8}, {-4, 1, 10}, {-4, -20, 20}},
                                    fromTheRight = {{30, 17.7f, 0}, {-30, 17.7f, 25}};
    const Drive drives[] = {
        {"NoLeftTurn", left, 0, 1, broken},
        {"NoLeftTurn", right},
        {"NoLeftTurn", ahead},
        {"NoLeftTurn", fromTheRight},
        {"NoRightTurn", right, 0, 1, broken},
        {"NoRightTurn", left},
        {"NoRightTurn", ahead},
        {"NoUTurn", back, 0, 1, broken},
        {"NoUTurn", left},
        {"NoUTurn", ahead},
    };
    for (const Drive& drive : drives) Try(drive);
}

TEST_F(RuleTemplatesTest, WhoeverTurnsAtACrossingSignalsIt)
{
    const std::string used = "Blinkers used correctly!", missing = "Use correct blinkers at cross roads!";
    const std::vector<Drive::Point> left = {{2, -35, 0}, {2, -7, 15}, {0, 0, 12}, {-6, 2, 12}, {-30, 2, 20}},
                                    right = {{2, -35, 0}, {2, -9, 15}, {3.5f, -4, 10}, {8, -2, 12}, {30, -2, 20}},
                                    ahead = {{2, -35, 0}, {2, 30, 30}},
                                    wide = {{2, -35, 0}, {2, 3, 12}, {9, 8, 8}, {18, 3, 12}, {40, -2, 20}},
                                    cut = {{-2, -35, 0}, {-6, -14, 15}, {-8, -4, 12}, {-12, 0, 12}, {-30, 2, 20}},
                                    leftFromAhead = {{-2, 35, 0}, {-2, 7, 15}, {0, 0, 12}, {6, -2, 12}, {30, -2, 20}};
    const Drive drives[] = {
        {"Crossroads", left, 20, 0, used, 0, Blinker::Left},
        {"Crossroads", left, 0, 1, missing},
        {"Crossroads", left, 0, 1, missing, 0, Blinker::Right},
        {"Crossroads", right, 20, 0, used, 0, Blinker::Right},
        {"Crossroads", right, 0, 1, missing, 0, Blinker::Left},
        {"Crossroads", wide, 20, 0, used, 0, Blinker::Right},
        {"Crossroads", ahead}, // nothing was signalled, and nothing is praised
        {"Crossroads", ahead, 0, 1, missing, 0, Blinker::Left},
        {"Crossroads", leftFromAhead, 20, 0, used, 0, Blinker::Left},
        {"Crossroads", cut, 20, 0, used, 0, Blinker::Left},
    };
    for (const Drive& drive : drives) Try(drive);
}

TEST_F(RuleTemplatesTest, WhoeverRollsBackAtTheEndOfAOneWayStreetIsStillInIt)
{
    Instantiate(*resources::Load<Object>("Rules/OneWayStreet"));
    Object& car = Instantiate(*resources::Load<Object>("CarsPrefab/ts_suv_002"), {0, 0, -12}, Vector3(0));
    level.myCar = *car.Get<VehicleControl>();
    float z = -12;
    for (const float to : {-3.5f, -6.0f, 5.0f})
        while (z != to) car.SetPosition({0, car.Position().y, z = MoveToward(z, to, 0.3f)}), Frames(2);
    EXPECT_TRUE(judge::deeds.empty());
}

TEST_F(RuleTemplatesTest, ATurnThatWentWrongIsNotJudgedByItsSignals)
{
    Instantiate(*resources::Load<Object>("Rules/Crossroads"));
    VehicleControl& car =
        *Instantiate(*resources::Load<Object>("CarsPrefab/ts_suv_002"), {2, 0, -30}, Vector3(0)).Get<VehicleControl>();
    level.myCar = car;
    Seconds(1);
    const auto drive = [&](float to) {
        const float way = to > car.Owner().Position().z ? 1 : -1;
        for (; (to - car.Owner().Position().z) * way > 0; Frames(1)) car.myRigidbody->SetVelocity({0, 0, way * 8});
    };
    car.StartRightBlinker(true);
    drive(5);
    judge::Blame(judge::Rule::Pavement, {}); // he missed the street, and hit the corner
    drive(30);
    EXPECT_EQ(hud.told, " ");
    Seconds(3);
    drive(0); // back, to try again
    drive(30);
    EXPECT_EQ(hud.told, " ");
}

TEST_F(RuleTemplatesTest, ACrossingKnowsWhereTheCarComesFromThisTime)
{
    Instantiate(*resources::Load<Object>("Rules/Crossroads"));
    Follow({{2, -35, 0}, {2, 30, 30}}, Blinker::None);
    hud.told = "";
    Follow({{-35, -2, 0}, {-7, -2, 15}, {0, 0, 12}, {2, 6, 12}, {2, 30, 20}}, Blinker::None);
    EXPECT_EQ(hud.told, "Use correct blinkers at cross roads! ");
}

// Other sentences may hold it back until the drive is over.
TEST_F(RuleTemplatesTest, HowToSignalIsTaughtAtEachCrossingUntilItWasSaidOrOneDoesSo)
{
    Instantiate(*resources::Load<Object>("Rules/Crossroads"));
    VehicleControl& car =
        *Instantiate(*resources::Load<Object>("CarsPrefab/ts_suv_002"), {2, 0, -30}, Vector3(0)).Get<VehicleControl>();
    level.myCar = car;
    const auto comeToCrossing = [&] {
        for (const float z : {-30, 0}) car.Owner().SetPosition({2, 0.3f, z}), Seconds(0.5f);
        return std::exchange(hud.hint, {});
    };
    const Notice hint = comeToCrossing();
    EXPECT_EQ(hint.text.Data, "Blinkers.Hint");
    EXPECT_TRUE(hint.Holds());
    car.StartLeftBlinker(true);
    EXPECT_FALSE(hint.Holds());
    car.StartLeftBlinker(false);
    comeToCrossing().told();
    EXPECT_EQ(comeToCrossing().text.Data, "");
}
