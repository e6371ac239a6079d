// What rule zones do with a car that comes through them. How authors place them: rule_templates_test.cpp.

#include "core/state/progress.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "framework/game/game_manager.h"
#include "framework/items/level.h"
#include "older/rules/one_way.h"
#include "rules/hazards/heavy_load.h"
#include "rules/hazards/toll_booth.h"
#include "rules/zones/car_limits.h"
#include "rules/zones/closed_areas.h"
#include "rules/zones/judge.h"
#include "rules/zones/roadside.h"
#include "rules/zones/speed_limits.h"
#include "rules/zones/standing_zones.h"
#include "rules/zones/stop_line.h"
#include "rules/zones/stop_signs.h"
#include "rules/zones/timed_zones.h"
#include "rules/zones/wrong_side.h"
#include "support/running_level.h"
#include "support/texts.h"
#include "vehicle/drive/speed.h"
#include "vehicle/looks/cars.h"

namespace
{

class ZonesTest : public EngineTest
{
protected:
    ZonesTest()
    {
        Instantiate(*resources::Load<Object>("GameManager")); // has the wallet
        Object& ground = CreateObject("Ground");
        ground.SetPosition({0, -0.5f, 0});
        ground.Add<BoxCollider>().size = {1000, 1, 1000};
        level.myCar = car;
        level.currentDamage = 3;
        judge::ForgetDeeds();
        Seconds(1);
    }

    // A zone across the road.
    template <class T>
    T& Zone(float z = 0, Object* parent = nullptr, float length = 4)
    {
        Object& zone = CreateObject("Zone", parent);
        zone.SetPosition({0, 1, z});
        auto& box = zone.Add<BoxCollider>();
        box.isTrigger = true;
        box.size = {6, 2, length};
        return zone.Add<T>();
    }
    // Through all that lies within 10 m of the middle, at this speed on the speedometer.
    void Pass(float speed) { Go(-15, 15, speed); }
    void Go(float from, float to, float speed)
    {
        const float way = to > from ? 1 : -1;
        car.Owner().SetPlace({0, 0, from}, Vector3(0, way > 0 ? 0 : 180, 0));
        for (; (to - car.Owner().Position().z) * way > 0; Frames(1))
            car.myRigidbody->SetVelocity({0, 0, way * speed / ShownSpeed(1)});
    }
    // What the instructor has said since it was last asked for.
    std::string Told() { return std::exchange(hud.told, ""); }
    int Counted() { return judge::ForgetDeeds(); }

    RunningLevel& level = CreateObject("Level").Add<RunningLevel>();
    WrittenHud& hud = CreateObject("Hud").Add<WrittenHud>();
    VehicleControl& car =
        *Instantiate(*resources::Load<Object>("CarsPrefab/ts_suv_002"), {0, 0, -15}, Vector3(0)).Get<VehicleControl>();
};

}

TEST_F(ZonesTest, EachKindOfLimitHasItsOwnMeasure)
{
    const struct
    {
        const char* zone;
        float kept, broken;
        int judged; // of two visits
    } limits[] = {
        {"SpeedLimits", 38, 39, 2},   {"MinMaxSpeedLimit", 15.5f, 14.5f, 2}, {"MinMaxSpeedLimit", 39.5f, 40.5f, 2},
        {"MinSpeedLimit", 39, 38, 2}, {"BridgeSpeedLimit", 49.5f, 50.5f, 1},
    };
    for (const auto& limit : limits)
        for (const bool keeps : {true, false})
        {
            Object& zone = Zone<SignManager>(0, nullptr, 24).Owner();
            zone.Add(*classes::Find(limit.zone));
            for (int visit = 0; visit < 2; ++visit) Pass(keeps ? limit.kept : limit.broken);
            EXPECT_EQ(Counted(), keeps ? 0 : limit.judged) << limit.zone << " " << limit.kept;
            Destroy(&zone);
            Frames(1);
        }
}

TEST_F(ZonesTest, ABridgeCrossedAtTheRightSpeedIsWorthAPoint)
{
    auto& bridge = Zone<BridgeSpeedLimit>();
    bridge.ReasonMessage = LocalisableText::CreateNonLocalised("Slower!");
    bridge.FollowedReasonMessage = LocalisableText::CreateNonLocalised("Well done!");
    const int points = ScoreManager::GetPlayerPointsBalance(), coins = ScoreManager::GetCoinBalance();
    car.Owner().SetPlace({0, 0, 0}, Vector3(0));
    for (; car.Owner().Position().z > -10; Frames(1)) car.myRigidbody->SetVelocity({0, 0, -3});
    EXPECT_EQ(Told(), "") << "he has backed out, and comes again";
    Pass(45);
    EXPECT_EQ(Told(), "WELL DONE! ");
    EXPECT_FALSE(SpeedJudge::current) << "its limit ends with it";
    Pass(60);
    EXPECT_EQ(Told(), ""); // it has judged
    EXPECT_EQ(ScoreManager::GetPlayerPointsBalance(), points + 1);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), coins);
}

// Once it lies on its side the level is lost, but a video may let the drive go on.
TEST_F(ZonesTest, ALoadThatTippedOverStandsAgainLater)
{
    Zone<TruckRollOver_Trigger>();
    const Vector3 centre = car.carSetting.shiftCentre;
    for (int visit = 0; visit < 2; ++visit)
    {
        Go(-15, 0, 60);
        EXPECT_NE(car.carSetting.shiftCentre, centre);
        EXPECT_EQ(Counted(), 1) << "on each visit";
        car.Owner().SetRotation(AngleAxis(-90, Forward));
        Seconds(1.2f);
        EXPECT_EQ(car.carSetting.shiftCentre, centre);
        Go(0, 15, 20);
    }
}

TEST_F(ZonesTest, TheFreeDriveOnlyLooksAtTheHealth)
{
    KRVGameConstants::chapterMode = ChapterMode::FreeDrive;
    Zone<SpeedLimits>(0, nullptr, 24);
    Zone<OneWay>();
    Pass(45);
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(Counted(), 0);
    EXPECT_EQ(level.currentGameState, AllGameStates::WAITING);
    level.currentDamage = 0;
    Pass(45);
    EXPECT_EQ(level.currentGameState, AllGameStates::GAMELOSE);
}

TEST_F(ZonesTest, ANoEntryZoneSaysTheFirstOfItsReasons)
{
    const struct
    {
        std::vector<bool OneWay::*> flags;
        const char* reason;
        bool endsSign = false;
    } zones[] = {
        {{}, "This is a Bikelane!"},
        {{&OneWay::isNoUTurn, &OneWay::isCentralLane}, "Central lane restrictions not followed!"},
        {{&OneWay::isDoNotPass}, "Overtaking not allowed on this road!"},
        {{&OneWay::keepRight, &OneWay::isNoUTurn}, "U-Turn not allowed here!"},
        {{&OneWay::isTrafficSignal}, "This is a Bikelane!"}, // without a stop line there is no light
        {{&OneWay::isStopSign, &OneWay::isDontDriveonTracks}, "Don't Drive on Tracks!"},
        {{&OneWay::isStopSign, &OneWay::isTrafficSignal}, "Signal not followed!", true},
        {{&OneWay::isStopSign}, "Road Sign not followed!", true},
    };
    for (const auto& one : zones)
    {
        Object& sign = CreateObject("Sign");
        auto& zone = Zone<OneWay>(0, &sign);
        for (const auto flag : one.flags) zone.*flag = true;
        Pass(30);
        Pass(30);
        EXPECT_EQ(Told(), one.reason + std::string(" ")); // once
        EXPECT_EQ(Counted(), 1);
        EXPECT_EQ(sign.IsActive(), !one.endsSign) << one.reason;
        EXPECT_EQ(level.currentGameState, AllGameStates::WAITING);
        sign.Destroy();
        Frames(1);
    }
    Zone<OneWay>().instantGameOver = true;
    Pass(30);
    EXPECT_EQ(level.currentGameState, AllGameStates::GAMELOSE);
}

// Where one waits, as before a flagger, until the way is open.
TEST_F(ZonesTest, WhoeverStopsALittleLateIsOnlyToldSoUntilHeDrivesOn)
{
    const std::string late = Said("Rules.StopSign.Late") + " ", broken = "Stop! ";
    constexpr float Front = 2.3f; // metres from the middle of the car
    const struct
    {
        float speed, stops; // as the speedometer shows it; metres behind the line
        bool opens;         // before he drives on
        std::string told;
    } drives[] = {{18, 1, true, late}, {18, 1, false, late + broken}, {18, 4, true, broken}, {25, 1, true, broken}};
    for (const auto& drive : drives)
    {
        auto& zone = Zone<KeepOut>(10, nullptr, 20);
        zone.message = LocalisableText::CreateNonLocalised("Stop!");
        zone.Owner().Add<StopLine>();
        Frames(1);
        Go(-15, -Front + drive.stops, drive.speed);
        car.StopVehicle();
        Seconds(1);
        car.StartVehicle();
        if (drive.opens) zone.Owner().SetActive(false);
        Go(car.Owner().Position().z, 15, 15);
        EXPECT_EQ(Told(), drive.told) << drive.speed << ", " << drive.stops << " m too far";
        EXPECT_EQ(Counted(), drive.told != late);
        Destroy(&zone.Owner());
        Frames(1);
    }
}

TEST_F(ZonesTest, AnOldStopSignMayEndTheLevel)
{
    auto& approach = Zone<StopSign1>();
    auto& line = Zone<StopSign1>(1, &approach.Owner(), 1);
    line.isStopper = line.instantGameOver = true;
    Frames(1);
    Go(15, -15, 5); // from behind there is no sign
    Pass(0.9f);     // as good as standing
    EXPECT_EQ(level.currentGameState, AllGameStates::WAITING);
    Pass(5);
    EXPECT_EQ(level.currentDamage, 0);
    EXPECT_EQ(level.currentGameState, AllGameStates::GAMELOSE);
}

TEST_F(ZonesTest, ATurnAroundIsForgivenAsLongAsTheCarIsWell)
{
    auto& zone = Zone<UTurn>();
    zone.msg1 = LocalisableText::CreateNonLocalised("No!");
    zone.msg2 = LocalisableText::CreateNonLocalised("The last time!");
    const struct
    {
        int health, full;
        const char* told;
    } cars[] = {{3, 3, "No! "}, {2, 4, "No! No! "}, {2, 3, "No! "}, {1, 3, "The last time! "}, {6, 6, "No! "}};
    for (const auto& one : cars)
    {
        level.currentDamage = one.health;
        level.maxDamage = one.full;
        Pass(30);
        EXPECT_EQ(Told(), one.told) << one.health << " of " << one.full;
    }
    zone.instantDeath = true;
    Pass(30);
    EXPECT_EQ(level.currentGameState, AllGameStates::GAMELOSE);
}

TEST_F(ZonesTest, SlowZonesThatOverlapGiveTheTopSpeedBackAtTheLastEnd)
{
    const float& topSpeed = car.carSetting.LimitForwardSpeed;
    const float own = topSpeed;
    Object& first = Zone<PlayerCarSpeedLimiter>(0).Owner();
    Zone<PlayerCarSpeedLimiter>(3).LimitSpeed = 25;
    const struct
    {
        float to, top;
    } places[] = {{-2, 15}, {1.5f, 25}, {5.5f, 25}, {10, own}};
    float from = -10;
    for (const auto& place : places)
    {
        Go(std::exchange(from, place.to), place.to, 15);
        EXPECT_EQ(topSpeed, place.top) << place.to;
    }
    Go(-10, -2, 15);
    EXPECT_EQ(topSpeed, 15);
    Destroy(&first);
    Frames(1);
    EXPECT_EQ(topSpeed, own) << "it went while the car was in it";
}

TEST_F(ZonesTest, TyresSlipWhereTheDriverSteersTooFast)
{
    const float& grip = car.carSetting.stiffness;
    const float own = grip;
    Object& ice = Zone<SkidSign>().Owner();
    Go(-10, 0, 30);
    EXPECT_FLOAT_EQ(grip, own);
    car.steer = 1;
    car.SetEnabled(false); // the wheel is held
    car.speed = 30;
    Frames(2);
    EXPECT_FLOAT_EQ(grip, own / 3.5f);
    car.speed = 10;
    Frames(10);
    EXPECT_GT(grip, own / 3.5f);
    EXPECT_LT(grip, own / 2);
    car.Owner().SetPosition({0, 0, 20});
    Frames(2);
    EXPECT_FLOAT_EQ(grip, own);
    car.Owner().SetPosition({0, 0, 0});
    car.speed = 30;
    Frames(4);
    EXPECT_LT(grip, own);
    Destroy(&ice);
    Frames(1);
    EXPECT_FLOAT_EQ(grip, own) << "it went while the car was on it";
}

TEST_F(ZonesTest, StandingInTheWayIsOneDeedHoweverLongItLasts)
{
    Zone<FireHouse_Trigger>();
    Pass(2);
    Go(-10, 0, 20);
    car.StopVehicle();
    Seconds(1.5f);
    EXPECT_EQ(Counted(), 0) << "he may only turn round there";
    Seconds(2);
    EXPECT_EQ(Counted(), 1);
    EXPECT_EQ(Told(), "Fire House ");
}

TEST_F(ZonesTest, ALoadingZoneCountsTheSecondsDown)
{
    Object& rule = Instantiate(*resources::Load<Object>("Rules/LoadingZone"));
    auto& zone = *rule.GetInChildren<LoadingZone>();
    EXPECT_FALSE(zone.TimerPanel->IsActive());
    for (int visit = 0; visit < 2; ++visit)
    {
        Go(-10, 4, 40);
        car.StopVehicle();
        Seconds(0.2f);
        EXPECT_TRUE(zone.TimerPanel->IsActive());
        EXPECT_EQ(zone.timeRemaining->text, "4");
        Seconds(4);
        EXPECT_LT(zone.timeRingFill->fillAmount, 0.2f);
        EXPECT_EQ(Told(), "");
        Seconds(3);
        EXPECT_EQ(Told(), "Loading Zone! ");
        EXPECT_FALSE(zone.TimerPanel->IsActive());
        car.StartVehicle();
        Go(4, 30, 20);
    }
    EXPECT_EQ(Counted(), 0);
}

TEST_F(ZonesTest, HeavyVehiclesMayUseTheCarPoolLane)
{
    Zone<HOVL>();
    car.Get<Cars>()->isHeavyVehicle = true;
    Pass(30);
    EXPECT_EQ(Counted(), 0);
    car.Get<Cars>()->isHeavyVehicle = false;
    Pass(30);
    Pass(30);
    EXPECT_EQ(Counted(), 2);
}

TEST_F(ZonesTest, PraiseForASignIsLostWithTheRule)
{
    auto& praise = Zone<RoadsignFollowDetect>();
    auto& lane = Zone<OneWay>();
    lane.OnBreakingSignal.Add(&praise, &RoadsignFollowDetect::RoadSignNotFollowed);
    Pass(30);
    Pass(30);
    EXPECT_EQ(Told(), "This is a Bikelane! ");
}

TEST_F(ZonesTest, ABoardShowsTheNameOfTheLevelsSign)
{
    auto& levels = *GameManager::Instance()->Levels;
    levels.SetSelected(1);
    levels.Selected()->signNames = {LocalisableText::CreateNonLocalised("Stop sign")};
    const Object& plate = *resources::Load<Object>("Rules/SignName");
    const Text& first = *Instantiate(plate).GetInChildren<Text>();
    Object& second = Instantiate(plate);
    second.GetInChildren<AssignRoadSignName>()->signIndex = 1;
    second.GetInChildren<Text>()->text = "as it was";
    Frames(1);
    EXPECT_EQ(first.text, "STOP SIGN");
    EXPECT_EQ(second.GetInChildren<Text>()->text, "as it was");
}

TEST_F(ZonesTest, ABarrierSpeaksToWhoeverBumpsIntoIt)
{
    car.Owner().tag = "Player"; // as in a level
    Zone<RestrictedArea>().Get<BoxCollider>()->isTrigger = false;
    for (int i = 0; i < 120; ++i, Frames(1)) car.myRigidbody->SetVelocity({0, 0, 8});
    EXPECT_NE(Told().find("That Area Is Restricted.Sorry"), std::string::npos);
}

// The car stands beside the window then.
TEST_F(ZonesTest, ATollBarrierOpensOnceTheCoinsHaveLanded)
{
    auto& booth = *Instantiate(*resources::Load<Object>("Rules/TollBooth")).Get<TollBooth_Trigger>();
    const Object &arm = *booth.Owner().Find("Gate/Arm"), &coin = *booth.Owner().Find("Coins/First");
    ScoreManager::SetCoinBalance(booth.toll);
    while (!booth.isTollPaid && car.Owner().Position().z < 10)
    {
        car.myRigidbody->SetVelocity({0, 0, 8});
        Frames(1);
    }
    EXPECT_NEAR(car.Owner().Position().z, 0.5f, 1);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 0);
    Seconds(0.3f);
    EXPECT_TRUE(coin.IsActive());
    Seconds(0.6f);
    EXPECT_LT(std::abs(arm.Right().y), 0.01f);
    Seconds(3);
    EXPECT_GT(std::abs(arm.Right().y), 0.9f);
}

TEST_F(ZonesTest, ATollWaitsUntilAWreckDrivesOn)
{
    auto& booth = *Instantiate(*resources::Load<Object>("Rules/TollBooth")).Get<TollBooth_Trigger>();
    ScoreManager::SetCoinBalance(booth.toll);
    level.currentGameState = AllGameStates::REVIVE;
    Go(-15, 0.5f, 20);
    EXPECT_FALSE(booth.isTollPaid);
    level.currentGameState = AllGameStates::INGAME;
    Seconds(0.2f);
    EXPECT_TRUE(booth.isTollPaid);
}

TEST_F(ZonesTest, WhoBacksUpFromAnOpenTollBarrierHasStillPaid)
{
    auto& booth = *Instantiate(*resources::Load<Object>("Rules/TollBooth")).Get<TollBooth_Trigger>();
    booth.isTollPaid = true;
    booth.allTollBoothAnimators[0]->SetTrigger("OpenGate");
    Seconds(2);
    Go(-15, 1, 20);
    Go(1, -15, 20);
    EXPECT_TRUE(booth.isTollPaid);
    Go(-15, 15, 20);
    EXPECT_FALSE(booth.isTollPaid);
    ScoreManager::SetCoinBalance(booth.toll);
    for (; car.Owner().Position().z > 10; Frames(1)) car.myRigidbody->SetVelocity({0, 0, -5});
    Go(10, 15, 20);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), booth.toll) << "from behind the barrier";
    Go(-15, 0.5f, 20);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 0) << "whoever comes round again";
}
