// The city judges each drive through it, by the signs and lights that stand there.

#include "city/city.h"
#include "economy/score_manager.h"
#include "engine/core/random.h"
#include "rules/instructor/advice.h"
#include "rules/scenery/on_the_way.h"
#include "rules/zones/city_rules.h"
#include "rules/zones/judge.h"
#include "rules/zones/keep_out.h"
#include "rules/zones/speed_limits.h"
#include "rules/zones/traffic_signal.h"
#include "support/right_driver.h"
#include "support/running_level.h"
#include "support/small_city.h"
#include "support/texts.h"
#include "traffic/cars/traffic.h"
#include "traffic/crossing_use.h"
#include "traffic/driving/city_drivers.h"
#include "traffic/driving/closed_road.h"
#include "traffic/people/walking.h"
#include "vehicle/driving/custom_player_controller.h"
#include "vehicle/driving/road_grip.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{

class CityRulesTest : public SmallCityTest
{
protected:
    void Begin()
    {
        level = CreateObject("Level").Add<RunningLevel>();
        level->currentGameState = AllGameStates::INGAME;
        hud = CreateObject("Hud").Add<WrittenHud>();
        car = Instantiate(*resources::Load<Object>("CarsPrefab/hm_hbk_011")).Get<VehicleControl>();
        level->myCar = car;
        driver.emplace(*car, Roads());
        judge::ForgetDeeds();
    }
    void PutAt(const city::LanePlace& place)
    {
        car->CarAccelForward(0);
        car->CarHandBrake(true);
        car->myRigidbody->SetVelocity(Vector3(0));
        car->Owner().SetPlace(Roads().PositionOf(place) + Up * 0.1f, LookRotation(Roads().WayOf(place)));
        Seconds(0.5f);
    }
    void WaitForRed(int lane)
    {
        const city::Lane& way = Roads().lanes[Roads().lanes[lane].next[0]];
        city::City::ChangeLights(way.junction, city::OthersThan(way.signal),
                                 city::Signal::Green); // nobody waits for it
    }
    // Whether the driver has arrived.
    bool Drive(const city::LanePlace& from, const city::LanePlace& to, float patience)
    {
        const auto route = Roads().FindRoute(from, to);
        if (!route) return false;
        driver->Follow(*route, to.distance);
        for (; patience > 0; patience -= FrameTime, Frames(1))
            if (!driver->Drive()) return true;
        return false;
    }
    std::string Place() const
    {
        const Vector3 at = car->Owner().Position();
        return fmt::format("{} at {:.0f},{:.0f}", Roads().streets[Roads().lanes[driver->CurrentLane()].street], at.x,
                           at.z);
    }

    Ref<RunningLevel> level;
    Ref<WrittenHud> hud;
    Ref<VehicleControl> car;
    std::optional<RightDriver> driver;
};

}

TEST_F(CityRulesTest, WhoBreaksARuleIsToldSoAndWhoKeepsItIsPaid)
{
    Build("street \"Main\" kind=Main -200,0 200,0\n"
          "street \"Cross\" kind=Main 0,-200 0,200\n"
          "street \"Side\" -100,-150 -100,150\n"
          "street \"Corner\" 100,-150 100,150\n"
          "junction rule=Stop 100,0\n");
    Begin();
    enum Manner { Right, RunsRedLights, IgnoresSigns, TooFast };
    const struct
    {
        Vector3 from, to;
        Manner manner;
        const char* told;
    } drives[] = {
        {{-60, 0, 0}, {60, 0, 0}, Right, "Rules.Light.Followed"},
        {{60, 0, 0}, {-60, 0, 0}, RunsRedLights, "Rules.Light.Broken"},
        {{-100, 0, -100}, {-150, 0, 0}, Right, "Rules.YieldSign.Followed"},
        {{-100, 0, 100}, {-100, 0, -50}, IgnoresSigns, "Rules.YieldSign.Broken"},
        {{100, 0, -100}, {150, 0, 0}, Right, "Rules.StopSign.Followed"},
        {{100, 0, 100}, {100, 0, -50}, IgnoresSigns, "Rules.StopSign.Broken"},
        {{150, 0, 0}, {100, 0, 140}, TooFast, "Rules.Speed.Exceeded"},
        {{150, 0, 0}, {100, 0, 140}, Right, ""},
    };
    for (const auto& drive : drives)
    {
        const Vector3 way = drive.to - drive.from;
        const city::LanePlace from = Roads().NearestLane(drive.from, way), to = Roads().NearestLane(drive.to, way);
        driver->runsRedLights = drive.manner == RunsRedLights;
        driver->ignoresSigns = drive.manner == IgnoresSigns;
        driver->tooFast = drive.manner == TooFast ? 10 : 0;
        PutAt(from);
        if (drive.manner == RunsRedLights) WaitForRed(from.lane);
        EXPECT_TRUE(Drive(from, to, 80)) << Place();
        EXPECT_EQ(std::exchange(hud->told, ""), *drive.told ? Said(drive.told) + " " : "") << Place();
        EXPECT_EQ(judge::ForgetDeeds(), drive.manner != Right) << Place();
    }
}

TEST_F(CityRulesTest, NobodyIsSentIntoACarThatStandsBehindHisSpot)
{
    Build("street \"Main\" parking=Both -200,0 200,0");
    Begin();
    const city::Bay& bay = Roads().bays.at(Roads().bays.size() / 2);
    Instantiate(*resources::Load<Object>("Goals/ParkingBay"), bay.position, Vector3(0));
    city::LanePlace behind = Roads().NearestLane(bay.position, bay.way);
    behind.distance -= 6.5f;
    traffic::Drivers& drivers = *CityDrivers::Get().Drivers();
    const int other = drivers.Add({}, behind);
    ASSERT_NE(other, city::None);
    drivers.OrdersFor(other).isHeld = true;
    car->CarHandBrake(true);
    car->Owner().SetPlace(bay.position + Up * 0.1f, LookRotation(bay.way) * AngleAxis(35, Up)); // its tail in the lane
    Seconds(4);
    EXPECT_EQ(hud->told, Said("Rules.BackUp.Wait") + " ");
    hud->told = "";
    drivers.Remove(other);
    Seconds(4);
    EXPECT_TRUE(hud->told.starts_with(Said("Rules.Crooked"))) << hud->told;
}

TEST_F(CityRulesTest, AStopOnTheWrongSideOfTheRoadEarnsNothing)
{
    Build("street \"Main\" kind=Main -150,0 150,0\n"
          "street \"Cross\" 0,-150 0,150\n"
          "junction rule=Stop 0,0\n");
    Begin();
    const int lane = Roads().NearestLane({2, 0, -30}, Forward).lane;
    const Vector3 line = Roads().PositionOf({lane, Roads().lanes[lane].stopLine - 3});
    for (const float left : {2.3f, 0.0f})
    {
        car->CarHandBrake(true);
        car->Owner().SetPlace(line + Vector3(-left, 0.1f, 0), {1, 0, 0, 0});
        Seconds(1);
        EXPECT_EQ(hud->told.find(Said("Rules.StopSign.Followed")) != std::string::npos, left == 0) << hud->told;
    }
}

TEST_F(CityRulesTest, NobodyComesInAtTheEndOfAOneWayStreet)
{
    Build("street \"Main\" kind=Main -200,0 200,0\n"
          "street \"Lane\" kind=OneWay 0,-150 0,0\n");
    Begin();
    auto push = [&](float from, float way, float seconds = 3) {
        car->Owner().SetPlace({0, 0.1f, from}, LookRotation({0, 0, way}));
        for (; seconds > 0; seconds -= FrameTime, Frames(1)) car->myRigidbody->SetVelocity({0, 0, way * 7});
    };
    push(-30, 1);
    EXPECT_EQ(hud->told.find("Road"), std::string::npos) << hud->told;
    EXPECT_EQ(judge::deeds.size(), 0);
    push(-1, -1, 15);
    EXPECT_EQ(judge::deeds.size(), 1) << hud->told;
    push(-60, 1);
    car->Owner().Get<CustomPlayerController>()->crashedAt = time::Now(); // no sign has told him
    push(-30, -1, 10);                                                   // he has turned round in it
    EXPECT_EQ(judge::deeds.size(), 2) << hud->told;
}

TEST_F(CityRulesTest, WhoeverTurnsTooWideOntoTheCornerIsNotBlamedForHisSignalIfItWasRight)
{
    Build("street \"Main\" -200,0 200,0\n"
          "street \"Cross\" 0,-150 0,150\n");
    Begin();
    Instantiate(*resources::Load<Object>("Rules/Crossroads"));
    for (const auto& [angle, signalsLeft, isBlamed] : // on, and onto the corner behind the street on the right
         {std::tuple(0, false, true),
          {10, false, true},
          {20, false, false},
          {35, false, false},
          {55, false, false},
          {0, true, true},
          {35, true, true},
          {180, true, false}, // back the way he came
          {180, false, true}})
    {
        car->Owner().SetPlace({2, 0.3f, -30}, Quaternion(1, 0, 0, 0));
        car->Owner().Get<CustomPlayerController>()->crashedAt = -1000;
        car->StartRightBlinker(!signalsLeft);
        car->StartLeftBlinker(signalsLeft);
        bool turns = false;
        for (float driven = 0; driven < 50; driven += 7 * FrameTime, Frames(1))
        {
            turns |= car->Owner().Position().z > -1;
            const Quaternion way = AngleAxis(turns ? angle : 0, Up);
            car->Owner().SetRotation(way);
            car->myRigidbody->SetVelocity(way * Forward * 7.0f);
        }
        EXPECT_EQ(hud->told.find(Said("Rules.Blinkers.Missing")) != std::string::npos, isBlamed) << angle << hud->told;
        hud->told = "";
        Seconds(5);
    }
}

TEST_F(CityRulesTest, WhoLeavesHisSideOfTheRoadIsWarnedAndToldSoOnce)
{
    Build("street \"Main\" -200,0 200,0\n"
          "street \"Wide\" kind=Main lanes=2 -200,100 200,100\n"
          "street \"Cross\" 150,-150 150,150\n");
    Begin();
    enum Other { None, Siren, Oncoming, Beside };
    const struct
    {
        float from, to, aside;         // metres along the street, and to the right of its middle
        std::vector<const char*> told; // the last one costs a star, if it came late enough
        float street = 0;
        Other other = None;
        bool isBack = false;
        float crash = 1000; // there he hits something
    } drives[] = {
        {-100, 100, 2, {}},
        {-100, 100, -2, {"Rules.WrongSide.Early", "Rules.WrongSide"}},
        {-100, -83, -2, {"Rules.WrongSide.Early"}}, // goes back to the right
        {-100, -94, -2, {}},                        // around something small
        {100, -100, 2, {"Rules.Forward", "Rules.Forward"}, 0, None, true},
        {100, 50, 2, {"Rules.Forward", "Rules.Forward"}, 0, Beside, true},
        {-100, 100, 0.4f, {}},
        {-100, 100, 0, {"Rules.WrongSide.Early", "Rules.WrongSide"}},
        {-100, -70, 0, {"Rules.WrongSide.Early"}},
        {-100, -70, 0, {"Rules.WrongSide"}, 0, Oncoming},
        {100, -100, -2, {}},
        {-100, 100, 8, {"Rules.Pavement"}},
        {-100, -93, 8, {"Rules.Pavement"}},
        {-100, -80, 4, {"Rules.Pavement.Early", "Rules.Lawn"}}, // with two wheels, on the verge
        {-100, -92, 4, {"Rules.Pavement.Early"}},
        {136, 144, 6, {"Rules.Pavement"}},       // round a corner
        {-100, 100, 14, {"Rules.Lawn"}},         // over lawns
        {-100, -80, 8, {}, 0, None, true},       // off it again
        {-100, -40, 8, {}, 0, None, true, -100}, // in several goes, after he has hit a house
        {-100, -90, 8, {}, 0, None, false, -100},
        {-100, 100, 8, {"Rules.Pavement.Early", "Rules.Pavement"}, 0, None, false, -100}, // but not along it
        {-100, -50, 4, {"Rules.Pavement.Early", "Rules.Pavement.Early", "Rules.Lawn"}, 0, None, false, -92},
        {-100, 100, 8, {}, 0, Siren},
        {-100, -80, 4, {}, 0, Siren},
        {-100, 100, 0, {"Rules.WrongSide.Early", "Rules.WrongSide"}, 100}, // along the double line
        {-100, 100, 1.5f, {}, 100},
    };
    for (const auto& drive : drives)
    {
        const float way = drive.to > drive.from ? 1 : -1;
        traffic::Drivers& others = *CityDrivers::Get().Drivers();
        if (drive.other == Siren)
            others.OrdersFor(others.Add({}, Roads().NearestLane({-115, 0, -2}, Right))).isUrgent = true;
        if (drive.other == Beside)
            others.OrdersFor(others.Add({}, Roads().NearestLane({75, 0, 2}, -Right))).isHeld = true;
        if (drive.other == Oncoming) others.Add({}, Roads().NearestLane({-70, 0, 2}, -Right));
        car->Owner().SetPlace({drive.from, 0.3f, drive.street - drive.aside},
                              LookRotation({drive.isBack ? -way : way, 0, 0}));
        auto& crashedAt = car->Owner().Get<CustomPlayerController>()->crashedAt;
        crashedAt = -1000;
        for (; (drive.to - car->Owner().Position().x) * way > 0; Frames(1))
        {
            car->myRigidbody->SetVelocity({way * 10, 0, 0});
            if (crashedAt < 0 && car->Owner().Position().x >= drive.crash) crashedAt = time::Now();
        }
        std::string told;
        for (const char* each : drive.told) told += Said(each) + " ";
        EXPECT_EQ(std::exchange(hud->told, ""), told) << drive.aside << " to " << drive.to;
        const bool isBlamed = !drive.told.empty() && !std::string_view(drive.told.back()).ends_with("Early");
        EXPECT_EQ(judge::ForgetDeeds(), isBlamed) << drive.aside << " to " << drive.to;
        car->Owner().SetPosition({0, 0.3f, -300});
        Seconds(2); // else it is the same deed
    }
}

TEST_F(CityRulesTest, WhoeverStaysOnTheWrongSideFromCarToCarIsWarnedOnceAndThenBlamed)
{
    Build("street \"Main\" -300,0 300,0\n");
    Begin();
    traffic::Drivers& others = *CityDrivers::Get().Drivers();
    enum Manner { Stays, ComesBack };
    const std::string warned = Said("Rules.WrongSide.Early") + " ", blamed = Said("Rules.WrongSide") + " ";
    for (const auto& [apart, manner, told] :
         {std::tuple(60, Stays, warned + blamed), {40, Stays, ""}, {60, ComesBack, ""}})
    {
        std::vector<int> row;
        for (int i = 0; i < 5; ++i)
        {
            row.push_back(others.Add({}, Roads().NearestLane({-200 + i * apart, 0, -2}, Right)));
            others.OrdersFor(row.back()).isHeld = true;
        }
        for (float x = -215; x < -195 + 4 * apart; x += 10 * FrameTime, Frames(1))
        {
            const bool isBack = manner == ComesBack && std::fmod(x + 200, 60) > 22 && std::fmod(x + 200, 60) < 40;
            car->Owner().SetPlace({x, 0.3f, isBack ? -2 : 2}, LookRotation(Right));
            car->myRigidbody->SetVelocity({10, 0, 0});
        }
        EXPECT_EQ(std::exchange(hud->told, ""), told) << apart;
        EXPECT_EQ(judge::ForgetDeeds(), !told.empty()) << apart;
        for (const int one : row) others.Remove(one);
        PutAt(Roads().NearestLane({-280, 0, -2}, Right));
        Seconds(2);
    }
}

TEST_F(CityRulesTest, WhoeverOvertakesSomebodyWhoDrivesHasTimeToComeBack)
{
    Build("street \"Main\" kind=Main -400,0 400,0\n");
    Begin();
    traffic::Drivers& others = *CityDrivers::Get().Drivers();
    for (const auto& [comesBack, told] : // metres ahead of him
         {std::pair(20, ""), {60, "Rules.WrongSide.Early"}})
    {
        const int slower = others.Add({}, Roads().NearestLane({-300, 0, -2}, Right), 10);
        others.OrdersFor(slower).topSpeed = 10;
        const auto ahead = [&] { return car->Owner().Position().x - others.PlaceOf(slower).position.x; };
        for (float x = -315; x < -300 || ahead() < comesBack; x += 14 * FrameTime, Frames(1))
        {
            car->Owner().SetPlace({x, 0.3f, 2}, LookRotation(Right));
            car->myRigidbody->SetVelocity({14, 0, 0});
        }
        const std::string first = *told ? Said(told) + " " : "";
        EXPECT_TRUE(hud->told.starts_with(first) && hud->told.empty() == first.empty()) << hud->told;
        hud->told = "";
        judge::ForgetDeeds();
        others.Remove(slower);
        PutAt(Roads().NearestLane({-380, 0, -2}, Right));
        Seconds(2);
    }
}

TEST_F(CityRulesTest, WhoeverRollsAFewMetresOverALineForASirenBehindHimIsNotBlamed)
{
    Build("street \"Main\" kind=Main -200,0 200,0\n"
          "street \"Cross\" kind=Main 0,-200 0,200\n"
          "street \"Corner\" 100,-150 100,150\n"
          "junction rule=Stop 100,0\n");
    Begin();
    traffic::Drivers& others = *CityDrivers::Get().Drivers();
    constexpr Vector3 Light{2, 0, -40}, Stop{102, 0, -40}, OtherStop{98, 0, 40};
    const struct
    {
        Vector3 from;
        float siren, over; // metres from where he stops; from the line to there
        bool isBlamed;
    } drives[] = {{Light, -25, 5, false}, {Light, 0, 5, true},      {Light, -80, 5, true},
                  {Light, -25, 12, true}, {Stop, -25, 4.5f, false}, {OtherStop, 0, 4.5f, true}};
    for (const auto& drive : drives)
    {
        const Vector3 way = drive.from.z < 0 ? Forward : -Forward;
        const int lane = Roads().NearestLane(drive.from, way).lane;
        const float line = Roads().lanes[lane].stopLine;
        PutAt({lane, line - 14});
        car->CarHandBrake(false);
        const float stop = line + drive.over - others.Player()->form.length / 2;
        const int other = drive.siren < 0 ? others.Add({}, {lane, stop + drive.siren}) : city::None;
        if (other != city::None) others.OrdersFor(other).isUrgent = others.OrdersFor(other).isHeld = true;
        for (SignalLine* each : FindComponents<SignalLine>()) each->red->TriggerStartTime = -1000; // has rested
        const Vector3 start = Roads().PositionOf({lane, 0});
        for (; glm::dot(car->Owner().Position() - start, way) < stop; Frames(1))
        {
            if (drive.from == Light) WaitForRed(lane);
            car->myRigidbody->SetVelocity(way * 3.0f);
        }
        for (int i = 0; i < 50; ++i, Frames(1)) car->myRigidbody->SetVelocity(Vector3(0));
        EXPECT_EQ(judge::ForgetDeeds(), drive.isBlamed) << drive.siren << ", " << drive.over << ": " << hud->told;
        if (other != city::None) others.Remove(other);
        hud->told = "";
        PutAt(Roads().NearestLane({-150, 0, -2}, Right));
        Seconds(2);
    }
}

TEST_F(CityRulesTest, WhoeverWaitsForOthersAndThenStandsInTheirWayEarnsNoPraise)
{
    Build("street \"Main\" kind=Main -200,0 200,0\n"
          "street \"Side\" 0,-150 0,0\n");
    Begin();
    traffic::Drivers& others = *CityDrivers::Get().Drivers();
    const city::LanePlace side = Roads().NearestLane({2, 0, -30}, Forward),
                          main = Roads().NearestLane({-60, 0, -2}, Right);
    const float line = Roads().lanes[side.lane].stopLine;
    for (const bool blocks : {false, true})
    {
        PutAt({side.lane, line - 3});
        const auto add = [&](float ahead) {
            const int car = others.Add({}, Roads().Ahead(main, ahead), 10);
            others.SetRoute(car, Roads().FindRoute(main, Roads().NearestLane({150, 0, -2}, Right))->lanes);
            return car;
        };
        const int first = add(25);
        Seconds(6);
        EXPECT_GT(others.PlaceOf(first).position.x, 0) << "it goes first";
        if (blocks) add(0);
        car->CarHandBrake(false);
        const auto drive = [&](float z) {
            for (; car->Owner().Position().z < z; Frames(1)) car->myRigidbody->SetVelocity({0, 0, 6});
        };
        hud->told = "";
        drive(-2);
        for (int i = 0; blocks && i < 400; ++i, Frames(1)) car->myRigidbody->SetVelocity(Vector3(0));
        PutAt(Roads().Ahead({main.lane, 0}, 230));
        EXPECT_EQ(hud->told.find(Said("Rules.RightOfWay.Followed")) != std::string::npos, !blocks) << hud->told;
        for (int i = 0; i < std::ssize(others.cars); ++i)
            if (others.cars[i].lane != city::None) others.Remove(i);
        Seconds(5);
    }
}

TEST_F(CityRulesTest, APoliceCarOnDutyAsksForRoomWhereThePlayerCouldMakeIt)
{
    Build("street \"Main\" kind=Main -200,0 200,0\n"
          "street \"Side\" 0,-200 0,0\n",
          R"({"name": "Traffic", "components": [
              {"type": "Traffic", "cars": 1, "horizon": 0, "bodies": ["template:Cars/TrafficPolice"]}]})");
    Begin();
    traffic::Drivers& drivers = *CityDrivers::Get().Drivers();
    const int side = Roads().NearestLane({2, 0, -30}, Forward).lane;
    const Vector3 middle{2, 0, -100}, line = Roads().PositionOf({side, Roads().lanes[side].stopLine - 3});
    const struct
    {
        const char* where;
        Vector3 place, other; // of the player, and of a car that stands there
        float ahead;          // metres from the player to the police car
        const char* told;
        bool isStuck = false; // the police car
    } cases[] = {{"at the yield sign", line, line - Forward * 150.0f, -40, ""},
                 {"behind a car", middle, middle + Forward * 8.0f, -40, "", true},
                 {"beside one, where nobody gets past", middle, middle - Right * 4.0f, -40, "Rules.Emergency"},
                 {"into the police car", middle, line, 12, "Rules.Crash.Car"}};
    for (const auto& each : cases)
    {
        while (CityDrivers::Get().Steps() % 2400 != 2390) Frames(1); // until it is on duty again
        for (int i = 0; i < 10; ++i, Frames(1)) car->myRigidbody->SetVelocity(Forward * 5.0f);
        const city::LanePlace place = Roads().NearestLane(each.place, Forward);
        PutAt(place);
        const int other = drivers.Add({}, Roads().NearestLane(each.other, Vector3(0)));
        drivers.OrdersFor(other).isHeld = true;
        Traffic::Bring({side, place.distance + each.ahead}, 5);
        FindComponent<Traffic>()->horizon = 300;
        hud->told = "";
        for (int i = 0; each.ahead > 0 && i < 250 && hud->told.empty(); ++i, Frames(1))
            car->myRigidbody->SetVelocity(Forward * 12.0f);
        Seconds(20);
        EXPECT_EQ(hud->told, *each.told ? Said(each.told) + " " : "") << each.where;
        if (each.isStuck) // it turns its siren off
        {
            Seconds(12);
            EXPECT_FALSE(CityDrivers::Get().HasSirenNear(each.place)) << each.where;
        }
        FindComponent<Traffic>()->horizon = 0;
        drivers.Remove(other);
    }
}

TEST_F(CityRulesTest, TheSpeedometerShowsTheLimitOfASituationToo)
{
    Build("street \"Main\" -200,0 200,0\n");
    Begin();
    const int streets = judge::SpeedLimitHere();
    Object& limit = CreateObject("Limit");
    limit.SetPlace({-60, 0, -2}, LookRotation(Right));
    auto& own = limit.Add<OwnLimit>();
    own.length = 60;
    own.limit = 20;
    for (const auto& [x, shown] : {std::pair{-70.0f, streets}, {-50.0f, 20}, {-5.0f, 20}, {10.0f, streets}})
    {
        PutAt(Roads().NearestLane({x, 0, -2}, Right));
        EXPECT_EQ(judge::SpeedLimitHere(), shown) << x;
    }
    PutAt(Roads().NearestLane({-30, 0, 2}, -Right));
    EXPECT_EQ(judge::SpeedLimitHere(), streets) << "for those who come from there";
}

// A car comes from the right, on the far side of the street: it goes before those who drive straight on, not before those who turn right.
TEST_F(CityRulesTest, WithoutASignalOneIsJudgedByTheWayThatOneTakes)
{
    Build("street \"Main\" kind=Main -200,0 200,0\n"
          "street \"Cross\" 0,-150 0,150\n"
          "junction rule=Yield 0,0\n");
    Begin();
    traffic::Drivers& others = *CityDrivers::Get().Drivers();
    const city::LanePlace side = Roads().NearestLane({2, 0, -30}, Forward);
    for (const city::Turn turn : {city::Turn::Right, city::Turn::Straight})
    {
        PutAt({side.lane, Roads().lanes[side.lane].stopLine - 12});
        car->CarHandBrake(false);
        others.Add({}, Roads().NearestLane({38, 0, 2}, -Right), 10);
        hud->told = "";
        const auto& ways = Roads().lanes[side.lane].next;
        const int way = *std::ranges::find_if(ways, [&](int one) { return Roads().lanes[one].turn == turn; });
        const city::Curve& line = Roads().lanes[way].line;
        const auto drive = [&](Vector3 ahead) {
            car->Owner().SetRotation(LookRotation(ahead));
            car->myRigidbody->SetVelocity(ahead * 7.0f);
            Frames(1);
        };
        while (car->Owner().Position().z < line.At(0).z) drive(Forward);
        for (float at = 1; at < line.Length(); at += 7 * FrameTime) drive(line.WayAt(at));
        EXPECT_EQ(hud->told.find(Said("Rules.RightOfWay.Right")) != std::string::npos, turn == city::Turn::Straight)
            << hud->told;
        for (int i = 0; i < std::ssize(others.cars); ++i)
            if (others.cars[i].lane != city::None) others.Remove(i);
        Seconds(5);
    }
}

TEST_F(CityRulesTest, ASignalIsJudgedByTheStreetThatOneComesFromNow)
{
    Build("street \"Main\" kind=Main -200,0 200,0\n"
          "street \"Cross\" 0,-150 0,150\n"
          "street \"North\" -200,150 200,150\n");
    Begin();
    const auto roll = [&](int lane, float from, float to) {
        const city::Curve& line = Roads().lanes[lane].line;
        car->Owner().SetPlace(line.At(from) + Up * 0.1f, LookRotation(line.WayAt(from)));
        for (float at = from; at < to; at += 7 * FrameTime, Frames(1))
        {
            car->Owner().SetRotation(LookRotation(line.WayAt(at)));
            car->myRigidbody->SetVelocity(line.WayAt(at) * 7.0f);
        }
    };
    const auto lengthOf = [&](int lane) { return Roads().lanes[lane].line.Length(); };
    const auto wayFrom = [&](int lane, city::Turn turn) {
        return *std::ranges::find_if(Roads().lanes[lane].next,
                                     [&](int way) { return Roads().lanes[way].turn == turn; });
    };
    const int first = Roads().NearestLane({-30, 0, -2}, Right).lane;
    const int back = Roads().NearestLane({30, 0, 2}, -Right).lane;
    const int ahead = wayFrom(first, city::Turn::Straight), right = wayFrom(back, city::Turn::Right);
    roll(first, lengthOf(first) - 25, lengthOf(first));
    roll(ahead, 0, lengthOf(ahead) / 2); // and off the road, around, and back
    roll(back, lengthOf(back) - 40, lengthOf(back) - 30);
    car->StartRightBlinker(true);
    roll(back, lengthOf(back) - 30, lengthOf(back));
    roll(right, 0, lengthOf(right));
    roll(Roads().lanes[right].next[0], 0, 20);
    EXPECT_EQ(hud->told.find(Said("Rules.Blinkers.Missing")), std::string::npos) << hud->told;
}

TEST_F(CityRulesTest, WhereNoSignsAreTheCardSaysWhoGoesFirst)
{
    Build("street \"Long\" -200,0 200,0\n"
          "street \"Cross\" 0,-150 0,150\n"
          "junction rule=RightFirst 0,0\n");
    Begin();
    traffic::Drivers& others = *CityDrivers::Get().Drivers();
    const city::LanePlace own = Roads().NearestLane({2, 0, -30}, Forward);
    struct Case
    {
        Vector3 from, way;
        city::Turn turn;
        const char* advice;
    };
    for (const Case& each : {Case{{34, 0, 2}, -Right, city::Turn::Straight, "Advice.Yield.Right"},
                             Case{{-2, 0, 26}, -Forward, city::Turn::Left, "Advice.Yield.Front"}})
    {
        PutAt({own.lane, Roads().lanes[own.lane].stopLine - 12});
        car->CarHandBrake(false);
        car->StartLeftBlinker(each.turn == city::Turn::Left);
        const city::LanePlace from = Roads().NearestLane(each.from, each.way);
        const int other = others.Add({}, from, 8);
        for (int way : Roads().lanes[from.lane].next)
            if (Roads().lanes[way].turn == city::Turn::Straight) others.SetRoute(other, {way});
        const size_t known = judge::deeds.size();
        for (; judge::deeds.size() == known && car->Owner().Position().z < 2; Frames(1))
            car->myRigidbody->SetVelocity({0, 0, 8});
        ASSERT_GT(judge::deeds.size(), known) << each.advice;
        EXPECT_STREQ(judge::deeds.back().advice, each.advice);
        for (int i = 0; i < std::ssize(others.cars); ++i)
            if (others.cars[i].lane != city::None) others.Remove(i);
        Seconds(5);
    }
}

// On a main road and at a green light he may drive in, and waits in the middle.
TEST_F(CityRulesTest, WhoeverTurnsLeftCloseBeforeAnOncomingCarIsTold)
{
    Build("street \"Main\" kind=Main -200,0 400,0\n"
          "street \"Side\" 0,0 0,150\n"
          "street \"Other\" kind=Main 200,-150 200,150\n");
    Begin();
    traffic::Drivers& others = *CityDrivers::Get().Drivers();
    for (const float junction : {0.0f, 200.0f})
    {
        const city::LanePlace own = Roads().NearestLane({junction - 30, 0, -2}, Right);
        const auto& ways = Roads().lanes[own.lane].next;
        const int way = *std::ranges::find(ways, city::Turn::Left, [&](int one) { return Roads().lanes[one].turn; });
        const city::Curve& line = Roads().lanes[way].line;
        enum Waits { Nowhere, InMiddle, OverLine };
        for (const auto& [away, waits, isTold, light] : {std::tuple(14, Nowhere, true, city::Signal::Green),
                                                         {14, Nowhere, true, city::Signal::Yellow},
                                                         {40, Nowhere, false, city::Signal::Green},
                                                         {60, Nowhere, false, city::Signal::Green},
                                                         {14, InMiddle, false, city::Signal::Green},
                                                         {14, OverLine, true, city::Signal::Red}})
        {
            judge::ForgetDeeds();
            PutAt({own.lane, Roads().lanes[own.lane].stopLine - 12});
            car->CarHandBrake(false);
            car->StartLeftBlinker(true);
            if (junction > 0) city::City::ChangeLights(Roads().lanes[way].junction, Roads().lanes[way].signal, light);
            const auto drive = [&](const city::Curve& on, float at, float speed) {
                car->Owner().SetPlace(on.At(at) + Up * 0.1f, LookRotation(on.WayAt(at)));
                car->myRigidbody->SetVelocity(on.WayAt(at) * speed);
                Frames(1);
            };
            const city::Curve& street = Roads().lanes[own.lane].line;
            float at = street.Length() - 12;
            if (waits == OverLine)
            {
                const float over = Roads().lanes[own.lane].stopLine - others.Player()->form.length / 2 + 0.3f;
                for (; at < over; at += 3 * FrameTime) drive(street, at, 3);
                for (int i = 0; i < 50; ++i) drive(street, at, 0);
                city::City::ChangeLights(Roads().lanes[way].junction, Roads().lanes[way].signal, city::Signal::Green);
            }
            for (; at < street.Length(); at += 7 * FrameTime) drive(street, at, 7);
            const int other = others.Add({}, Roads().NearestLane({junction + float(away), 0, 2}, -Right), 10);
            const auto& its = Roads().lanes[others.cars[other].lane].next;
            others.SetRoute(other, {*std::ranges::find(its, city::Turn::Straight,
                                                       [&](int one) { return Roads().lanes[one].turn; })});
            for (int i = 0; waits == InMiddle && i < 300; ++i) drive(line, 1, 0);
            for (at = 1; at < line.Length(); at += 7 * FrameTime) drive(line, at, 7);
            EXPECT_EQ(judge::deeds.size(), isTold) << junction << " " << away << (waits ? " waits" : "");
            if (isTold && !judge::deeds.empty()) EXPECT_STREQ(judge::deeds[0].advice, "Advice.Yield.Front");
            for (int i = 0; i < std::ssize(others.cars); ++i)
                if (others.cars[i].lane != city::None) others.Remove(i);
            Seconds(5);
        }
    }
}

// Their light turns green as he is on his way, and they have to brake for him.
TEST_F(CityRulesTest, WhoeverTurnsLeftAsThoseFromTheFrontHaveRedGetsThrough)
{
    Build("street \"Main\" kind=Main -200,0 200,0\n"
          "street \"Side\" kind=Main 0,0 0,150\n");
    Begin();
    constexpr float Speed = 2; // metres per second, as in a long bus
    traffic::Drivers& others = *CityDrivers::Get().Drivers();
    const int own = Roads().NearestLane({-30, 0, -2}, Right).lane;
    const auto& ways = Roads().lanes[own].next;
    const int left = *std::ranges::find(ways, city::Turn::Left, [&](int one) { return Roads().lanes[one].turn; });
    const int junction = Roads().lanes[left].junction;
    PutAt({own, Roads().lanes[own].stopLine - 6});
    car->StartLeftBlinker(true);
    city::City::ChangeLights(junction, Roads().lanes[left].signal, city::Signal::RedYellow);
    others.Add({}, Roads().NearestLane({20, 0, 2}, -Right));
    while (Roads().SignalAt(junction, city::Late, time::Now() + 1) != city::Signal::Green) Frames(1);
    for (const int lane : {own, left})
    {
        const city::Curve& line = Roads().lanes[lane].line;
        for (float at = lane == own ? line.Length() - 3 : 0; at < line.Length(); at += Speed * FrameTime, Frames(1))
        {
            car->Owner().SetPlace(line.At(at) + Up * 0.1f, LookRotation(line.WayAt(at)));
            car->myRigidbody->SetVelocity(line.WayAt(at) * Speed);
        }
    }
    EXPECT_TRUE(judge::deeds.empty()) << hud->told;
}

TEST_F(CityRulesTest, WhoeverCreepsIsWarnedFirstAndBlamedSoonerWhereSomebodyIsBehind)
{
    Build("street \"Main\" kind=Main -500,0 500,0\n"
          "street \"Side\" 0,0 0,150\n");
    Begin();
    traffic::Drivers& others = *CityDrivers::Get().Drivers();
    const std::string slow = Said("Rules.Speed.TooSlow") + " ";
    for (const bool hasFollower : {false, true})
    {
        PutAt(Roads().NearestLane({-450, 0, -2}, Right));
        car->CarHandBrake(false);
        const int other = hasFollower ? others.Add({}, Roads().NearestLane({-457, 0, -2}, Right)) : city::None;
        car->myRigidbody->SetVelocity({15, 0, 0});
        Frames(5); // like anybody else, at first
        judge::ForgetDeeds();
        hud->told = "";
        const auto creep = [&](float metres) {
            for (const float to = car->Owner().Position().x + metres; car->Owner().Position().x < to; Frames(1))
                car->myRigidbody->SetVelocity({3, 0, 0});
        };
        creep(50);
        EXPECT_EQ(hud->told, slow);
        EXPECT_TRUE(judge::deeds.empty());
        creep(50);
        EXPECT_EQ(judge::deeds.size(), hasFollower);
        creep(50);
        EXPECT_FALSE(judge::deeds.empty());
        if (hasFollower) others.Remove(other);
    }
}

TEST_F(CityRulesTest, WhoeverHasAReasonToBeSlowIsNotTooSlow)
{
    Build("street \"Main\" kind=Main -500,0 500,0\n"
          "crossing -385,0\n");
    Begin();
    enum Thing { None, Snow, Limit, Situation, People };
    const struct
    {
        const char* reason;
        Thing thing;
        float ahead = 0, turned = 0; // where it stands: metres, degrees
        float speed = 3.4f;
        bool isToldSo = false;
    } drives[] = {
        {"none", None, 0, 0, 3.4f, true},
        {"snow", Snow},
        {"20 is allowed here", Limit, -10},
        {"20 is allowed here, and he is much slower", Limit, -20, 0, 1.2f, true},
        {"20 will be allowed", Limit, 80},
        {"20 will be allowed, but far ahead", Limit, 130, 0, 3.4f, true},
        {"something happens ahead", Situation, 90},
        {"it does for those who come towards him", Situation, 90, 180, 3.4f, true},
        {"people cross", People},
        {"he backs up", None, 0, 0, -3.4f},
    };
    for (const auto& drive : drives)
    {
        PutAt(Roads().NearestLane({-450, 0, -2}, Right));
        car->CarHandBrake(false);
        Object& thing = CreateObject("Thing");
        thing.SetPlace({-450 + drive.ahead, 0, -2}, LookRotation(Right) * AngleAxis(drive.turned, Up));
        if (drive.thing == Snow) thing.Add<RoadGrip>();
        if (drive.thing == Limit) thing.Add<OwnLimit>().limit = 20;
        if (drive.thing == Situation) thing.Add<OwnSign>();
        hud->told = "";
        for (float driven = 0; driven < 50; driven += std::abs(drive.speed) * FrameTime, Frames(1))
        {
            traffic::CrossingUse& use = traffic::CrossingsInUse()[0];
            use.people = 0;
            if (drive.thing == People) use.AddPerson(0, 60);
            car->myRigidbody->SetVelocity(Right * drive.speed);
        }
        EXPECT_EQ(hud->told.find(Said("Rules.Speed.TooSlow")) != std::string::npos, drive.isToldSo) << drive.reason;
        thing.Destroy();
        car->myRigidbody->SetVelocity({15, 0, 0});
        Frames(5);
    }
}

TEST_F(CityRulesTest, WhoeverRollsUpToARedLightOrLetsASirenPassIsNotTooSlow)
{
    Build("street \"Main\" kind=Main -200,0 200,0\n"
          "street \"Cross\" kind=Main 0,-200 0,200\n");
    Begin();
    const int lane = Roads().NearestLane({-90, 0, -2}, Right).lane;
    const city::Lane& way = Roads().lanes[Roads().lanes[lane].next[0]];
    traffic::Drivers& others = *CityDrivers::Get().Drivers();
    Object& bridge = CreateObject("Bridge");
    bridge.SetPosition({-20, 0, 0});
    bridge.Add<ClosedRoad>();
    enum Reason { None, Light, Bridge, Siren };
    using enum city::Signal;
    for (const auto& [shown, reason] :
         {std::pair(Red, Light), {RedYellow, Light}, {Yellow, Light}, {Green, None}, {Green, Bridge}, {Green, Siren}})
    {
        bridge.SetActive(reason == Bridge);
        PutAt({lane, Roads().lanes[lane].stopLine - 85});
        car->CarHandBrake(false);
        car->myRigidbody->SetVelocity({15, 0, 0});
        Frames(5);
        hud->told = "";
        if (reason == Siren)
        {
            const int siren = others.Add({}, {lane, 20});
            others.OrdersFor(siren).isUrgent = others.OrdersFor(siren).isHeld = true;
        }
        for (const float to = car->Owner().Position().x + 50; car->Owner().Position().x < to; Frames(1))
        {
            city::City::ChangeLights(way.junction, way.signal, shown);
            car->myRigidbody->SetVelocity({3, 0, 0});
        }
        EXPECT_EQ(hud->told, reason == None ? Said("Rules.Speed.TooSlow") + " " : "")
            << static_cast<int>(shown) << reason;
    }
}

TEST_F(CityRulesTest, NobodyHasToWaitForPeopleWhoComeAsHeSetsOff)
{
    Build("street \"Main\" -200,0 200,0\n"
          "crossing 0,0\n");
    Begin();
    constexpr float Push = 2.5f;            // metres per second squared
    for (const float comes : {-1.0f, 0.6f}) // seconds after that
    {
        PutAt(Roads().NearestLane({-7, 0, -2}, Right));
        car->CarHandBrake(false);
        hud->told = "";
        for (float time = -1.5f; car->Owner().Position().x < 4; time += FrameTime, Frames(1))
        {
            traffic::CrossingUse& use = traffic::CrossingsInUse()[0];
            use.people = 0;
            if (time > comes) use.AddPerson(0, 60);
            car->myRigidbody->SetVelocity(Right * std::max(time * Push, 0.0f));
        }
        EXPECT_EQ(hud->told.find(Said("Rules.People.Broken")) != std::string::npos, comes < 0) << hud->told;
        Seconds(5);
    }
}

TEST_F(CityRulesTest, WhoeverBacksTowardsPeopleWhoCrossIsTold)
{
    Build("street \"Main\" -200,0 200,0\n"
          "crossing 0,0\n");
    Begin();
    for (const auto& [to, hasPeople, isTold] :
         {std::tuple(-4.0f, true, true), {-4.0f, false, false}, {8.0f, true, false}})
    {
        PutAt(Roads().NearestLane({12, 0, -2}, Right));
        car->CarHandBrake(false);
        hud->told = "";
        for (; car->Owner().Position().x > to; Frames(1))
        {
            traffic::CrossingUse& use = traffic::CrossingsInUse()[0];
            use.people = 0;
            if (hasPeople) use.AddPerson(0, 60);
            car->myRigidbody->SetVelocity(Right * -3.0f);
        }
        EXPECT_EQ(hud->told.find(Said("Rules.People.Broken")) != std::string::npos, isTold) << to << hud->told;
        Seconds(5);
    }
}

TEST_F(CityRulesTest, WhoeverMakesSomebodyJumpBackIsTold)
{
    Build("street \"Main\" -200,0 200,0\n"
          "crossing 0,0\n");
    Begin();
    const traffic::Walkways ways = traffic::Walkways::Of(Roads());
    const auto over = std::ranges::find_if(ways.ways, &traffic::Walkway::IsOverRoad);
    ASSERT_NE(over, ways.ways.end());
    traffic::Walker girl;
    girl.Enter(ways, static_cast<int>(over - ways.ways.begin()), over->line.At(0).z > 0, 0);
    traffic::Walking walking;
    walking.walkers = {&girl};
    PutAt(Roads().NearestLane({-18, 0, -2}, Right));
    car->CarHandBrake(false);
    bool hasJumped = false;
    for (double now = 0; car->Owner().Position().x < 4; now += FrameTime, Frames(1))
    {
        const float speed = girl.IsOnRoad() || hasJumped ? 9.0f : 0.0f;
        walking.player = {car->Owner().Position(), Right * speed, 0, Right};
        walking.Step(FrameTime, now);
        hasJumped |= girl.doing == traffic::Walker::Doing::JumpsBack;
        car->myRigidbody->SetVelocity(Right * speed);
        ASSERT_LT(now, 30);
    }
    EXPECT_TRUE(hasJumped);
    EXPECT_NE(hud->told.find(Said("Rules.People.Broken")), std::string::npos) << hud->told;
}

TEST_F(CityRulesTest, WhoeverIsLetInIsTold)
{
    Build("street \"Main\" kind=Main -200,0 200,0\n"
          "street \"Side\" 0,-150 0,0\n");
    Begin();
    traffic::Drivers& others = *CityDrivers::Get().Drivers();
    const city::LanePlace side = Roads().NearestLane({2, 0, -30}, Forward);
    PutAt({side.lane, Roads().lanes[side.lane].stopLine - 3});
    car->CarHandBrake(true);
    const std::string letIn = Said("Rules.LetIn");
    float told = 0;
    for (; told < 25 && hud->told.find(letIn) == std::string::npos; told += 0.5f, Seconds(0.5f))
        for (const float way : {-1.0f, 1.0f})
            others.Add({},
                       Roads().NearestLane({-180 * way, 0, -2 * way}, Right * way)); // none, where one is there still
    EXPECT_GT(told, 8) << "who has just come looks for a gap";
    EXPECT_LT(told, 25);
    const auto isStanding = [](const traffic::Driver& one) { return one.lane != city::None && one.stood > 0; };
    EXPECT_TRUE(std::ranges::any_of(others.cars, isStanding));
}

// He should have waited in the middle. Those from the front stop for him, though their light is green.
TEST_F(CityRulesTest, SoIsWhoeverWaitsAtAGreenLightToTurnLeft)
{
    Build("street \"Main\" kind=Main -200,0 200,0\n"
          "street \"Side\" kind=Main 0,-150 0,150\n");
    Begin();
    traffic::Drivers& others = *CityDrivers::Get().Drivers();
    const city::LanePlace own = Roads().NearestLane({-30, 0, -2}, Right);
    PutAt({own.lane, Roads().lanes[own.lane].stopLine - 3});
    car->CarHandBrake(true);
    car->StartLeftBlinker(true);
    const std::string letIn = Said("Rules.LetIn");
    float told = 0;
    for (; told < 60 && hud->told.find(letIn) == std::string::npos; told += 0.5f, Seconds(0.5f))
        others.Add({}, Roads().NearestLane({180, 0, 2}, -Right));
    EXPECT_LT(told, 60);
    for (int i = 0; i < 10; ++i, Seconds(1))
        EXPECT_TRUE(others.Player()->HasTimeToGo()) << "they wait until he has gone";
    car->myRigidbody->SetVelocity(Right * 2.0f);
    Seconds(2.5f);
    EXPECT_TRUE(others.Player()->HasTimeToGo()) << "also while somebody stops him on his way";
}

TEST_F(CityRulesTest, ACrashCostsAStarOnceAndNoneWhoeverIsHit)
{
    Build("street \"Main\" -200,0 200,0\n");
    Begin();
    constexpr float None = -1000;
    const struct
    {
        const char* name;
        float speed;             // of the player, along the street
        float place, otherSpeed; // of another car, in metres ahead
        float wall;              // metres ahead
        int stars;
    } crashes[] = {
        {"into a wall, on the gas", 8, None, 0, 9, 1},
        {"into a car that stands", 8, 9, 0, None, 1},
        {"into a slower one", 10, 8, 4, None, 1},
        {"hit from behind while he stands", 0, -9, 8, None, 0},
        {"hit from behind while he drives", 4, -9, 12, None, 0},
        {"pushed into a wall", 0, -9, 12, 3.5f, 0},
        {"head-on, by somebody who drives in his lane", 8, 14, -8, None, 0},
    };
    for (const auto& crash : crashes)
    {
        car->Owner().SetPlace({0, 0.1f, -2}, LookRotation(Right));
        car->myRigidbody->SetVelocity({crash.speed, 0, 0});
        Object& wall = CreateObject("Wall");
        wall.SetPosition({crash.wall, 1, -2});
        wall.Add<BoxCollider>().size = {0.5f, 2, 6};
        Object& other = Instantiate(*resources::Load<Object>("Cars/TrafficSedan"));
        other.SetPlace({crash.place, 0, -2}, LookRotation(crash.otherSpeed < 0 ? -Right : Right));
        traffic::Drivers& drivers = *CityDrivers::Get().Drivers();
        int number = city::None;
        if (crash.otherSpeed < 0) // it comes from the other side, as from a bus stop there
        {
            number = drivers.Add({}, Roads().NearestLane({crash.place, 0, 2}, -Right), -crash.otherSpeed);
            drivers.StartAtStop(number, -4);
            CityDrivers::Get().Attach(number, other, true);
        }
        auto* body = other.Get<RigidBody>();
        body->SetEnabled(true);
        for (int i = 0; i < 150; ++i, Frames(1))
        {
            if (number == city::None) body->MovePosition(other.Position() + Right * crash.otherSpeed * FrameTime);
            car->CarAccelForward(crash.speed > 0 && crash.wall != None ? 1 : 0);
        }
        if (!judge::deeds.empty())
            EXPECT_EQ(Advice(judge::deeds[0]).text, Said(crash.place == None ? "Advice.Crash" : "Advice.Crash.Car"))
                << crash.name;
        EXPECT_EQ(judge::ForgetDeeds(), crash.stars) << crash.name;
        if (number != city::None) CityDrivers::Get().Remove(number);
        wall.Destroy();
        other.Destroy();
        PutAt(Roads().NearestLane({-150, 0, -2}, Right));
        car->CarHandBrake(false);
        Seconds(3);
    }
}

TEST_F(CityRulesTest, WhoeverHitsAThingOfASituationIsToldWhatThatIsAboutUntilItIsOver)
{
    Build("street \"Main\" -200,0 200,0\n");
    Begin();
    Object& situation = CreateObject("Situation");
    situation.Add<OwnSign>();
    Object &line = CreateObject("Line", &situation), &gate = CreateObject("Gate", &situation);
    line.Add<KeepOut>().message = LocalisableText::CreateLocalised("Situation.BridgeOpens.Broken");
    gate.SetPosition({9, 1, -2});
    gate.Add<BoxCollider>().size = {0.5f, 2, 6};
    for (const bool isOver : {false, true})
    {
        line.SetActive(!isOver);
        PutAt(Roads().NearestLane({0, 0, -2}, Right));
        car->CarHandBrake(false);
        hud->told = "";
        car->myRigidbody->SetVelocity({9, 0, 0});
        Seconds(2);
        EXPECT_EQ(hud->told, Said(isOver ? "Rules.Crash" : "Situation.BridgeOpens.Broken") + " ");
        Seconds(6); // else it is the same crash
    }
}

// The game's own city.
class TownRulesTest : public CityRulesTest
{
protected:
    TownRulesTest()
    {
        resources::SetAssetFolder(own);
        LoadScene("Roadsign_City_Common");
    }
};

// Where lanes meet, it may for a moment.
TEST_F(TownRulesTest, NoLimitReachesOntoAnotherStreet)
{
    constexpr float Step = 2, Moment = 25; // metres
    Begin();
    for (const city::Lane& lane : Roads().lanes)
        for (const float aside : {-0.9f, 0.9f}) // metres: whoever sways
        {
            float wrong = 0;
            for (float at = 0; at < lane.line.Length() && lane.junction == city::None && !lane.isTram; at += Step)
            {
                const Vector3 way = lane.line.WayAt(at), place = lane.line.At(at) + city::RightOf(way) * aside;
                car->Owner().SetPlace(place, LookRotation(way));
                wrong = judge::SpeedLimitHere() == lane.speedLimit ? 0 : wrong + Step;
                ASSERT_LT(wrong, Moment) << Roads().streets[lane.street] << " at " << place.x << "," << place.z;
            }
        }
}

TEST_F(TownRulesTest, ARightDriverBreaksNoneHoweverFarHeGoes)
{
    Begin();
    random::Seed(3);
    city::LanePlace from = Roads().NearestLane({-140, 0, -142}, Right);
    PutAt(from);
    float driven = 0;
    while (driven < 4000)
    {
        const int lane = random::Int(0, static_cast<int>(Roads().lanes.size()) - 1);
        const city::LanePlace to{lane, Roads().lanes[lane].line.Length() / 2};
        const auto route = Roads().FindRoute(from, to);
        if (!route || route->length < 200 || route->length > 1500 || Roads().lanes[lane].junction != city::None)
            continue;
        ASSERT_TRUE(Drive(from, to, route->length / 2 + 200)) << "stuck in " << Place();
        ASSERT_EQ(judge::deeds.size(), 0) << hud->told << Place();
        driven += route->length;
        from = to;
    }
    EXPECT_NE(hud->told, "");
}
