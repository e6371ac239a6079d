#include "city/city_map.h"
#include "traffic/accidents.h"

#include <gtest/gtest.h>

using namespace city;
using traffic::Driver;
using traffic::Drivers;
using traffic::Never;

namespace
{

CityMap MapOf(const std::string& text)
{
    Plan plan;
    plan.Add(text, "City/Test.city");
    return CityMap(std::move(plan));
}

}

// Ten minutes of the game's own city, with two hundred cars.
TEST(Drivers, GetThroughTheCityWithoutJamsAndAccidents)
{
    const auto map = CityMap::Read(engine::resources::AssetFolder() / "resources/City/Town.city");
    std::vector<float> ends[2];
    for (auto& end : ends)
    {
        Drivers drivers(map->roads, 7);
        Fill(drivers, 200);
        const bool isFirst = &end == &ends[0];
        float driven = 0;
        for (int step = 0; step < 6000; ++step)
        {
            drivers.Step(step * Drivers::Tick);
            if (!isFirst || step % 20 != 0) continue;
            for (const Driver& one : drivers.cars) driven += one.speed;
            ASSERT_EQ(FindAccident(drivers), "") << "after " << step / 10 << " s";
        }
        EXPECT_TRUE(!isFirst || driven / 300 / 200 > 5) << driven / 300 / 200 << " metres per second, on average";
        for (const Driver& one : drivers.cars) end.push_back(one.at);
    }
    EXPECT_EQ(ends[0], ends[1]) << "the same seed gives the same traffic";
}

// Cars that turn left have their green before those that come towards them, and are out of the way when these set off.
TEST(Drivers, DontTurnLeftInFrontOfAPlayerWhoseLightTurnsGreen)
{
    const CityMap map = MapOf("street \"Main\" kind=Main -300,0 300,0\n"
                              "street \"Side\" kind=Main 0,200 0,0\n");
    const RoadGraph& roads = map.roads;
    Drivers drivers(roads, 1);
    const LanePlace west = roads.NearestLane({-100, 0, -2}, engine::Right),
                    east = roads.NearestLane({100, 0, 2}, -engine::Right);
    for (int i = 0; i < 8; ++i)
    {
        const int car = drivers.Add({}, {west.lane, roads.lanes[west.lane].stopLine - 4 - 8 * static_cast<float>(i)});
        for (int way : roads.lanes[west.lane].next)
            if (roads.lanes[way].turn == Turn::Left) drivers.SetRoute(car, {way});
    }
    const Lane& way = roads.lanes[roads.lanes[east.lane].next[0]];
    traffic::Guest player;
    player.position = roads.PositionOf({east.lane, roads.lanes[east.lane].stopLine - 2.5f});
    player.way = -engine::Right;
    int turned = 0;
    for (double now = 0; now < 120; now += Drivers::Tick)
    {
        // Sets off as the light turns green, quickly, and begins anew once past the junction.
        const bool isGreen = roads.SignalAt(way.junction, way.signal, now) == Signal::Green;
        if (player.speed > 0 || isGreen) player.speed = std::min(player.speed + 3 * Drivers::Tick, 8.0f);
        player.position += player.way * player.speed * Drivers::Tick;
        if (player.position.x < -60) break;
        drivers.guests = {player};
        drivers.Step(now);
        for (int car = 0; car < std::ssize(drivers.cars); ++car)
        {
            const auto place = drivers.PlaceOf(car);
            turned += place.position.z > 12 && drivers.cars[car].moved > 0;
            ASSERT_FALSE(Touch(place, drivers.cars[car].form, {player.position, engine::LookRotation(player.way), 0},
                               player.form))
                << now;
        }
    }
    EXPECT_GT(turned, 0) << "some of them before it";
}

// Those whose green begins after that of the cars which turn left before them.
TEST(Drivers, GetTheirGreenWhileAPlayerSleepsAtHis)
{
    CityMap map = MapOf("street \"Main\" kind=Main -300,0 300,0\n"
                        "street \"Side\" kind=Main 0,200 0,0\n");
    RoadGraph& roads = map.roads;
    Drivers drivers(roads, 1);
    const auto before = [&](int lane, float metres) { return LanePlace{lane, roads.lanes[lane].stopLine - metres}; };
    const int side = roads.NearestLane({-2, 0, 100}, -engine::Forward).lane;
    const int east = roads.NearestLane({100, 0, 2}, -engine::Right).lane;
    traffic::Guest player;
    player.position = roads.PositionOf(before(side, 3));
    player.way = -engine::Forward;
    drivers.guests = {player};
    for (float metres = 4; metres < 40; metres += 8) drivers.Add({}, before(east, metres));
    const int junction = roads.lanes[roads.lanes[east].next[0]].junction;
    for (double now = 0; now < 90; now += Drivers::Tick)
    {
        drivers.Step(now);
        if (const auto served = drivers.ServedLights(junction))
            roads.ChangeLights(junction, served->group, served->light, now);
    }
    for (const Driver& one : drivers.cars) EXPECT_NE(one.lane, east);
}

// A row of them closes a lane that leads to the right.
traffic::Guest ConesAt(Vector3 position)
{
    traffic::Guest cones;
    cones.position = position;
    cones.way = engine::Right;
    cones.form.length = 24;
    cones.isThing = true;
    return cones;
}

// A street from west to east that crosses one with lights.
class DriverTest : public testing::Test
{
protected:
    const CityMap map = MapOf("street \"Long\" kind=Main -300,0 300,0\n"
                              "street \"Cross\" kind=Main 100,-200 100,200\n"
                              "crossing \"\" -100,0\n");
    const RoadGraph& roads = map.roads;
    Drivers drivers{roads, 1};
    double now = 0;

    int Add(float x)
    {
        const int car = drivers.Add({}, roads.NearestLane({x, 0, -2}, engine::Right));
        EXPECT_NE(car, None);
        drivers.SetRoute(car, {LaneAfter(car)});
        return car;
    }
    int LaneAfter(int car) const // straight on
    {
        for (int next : roads.lanes[drivers.cars[car].lane].next)
            if (roads.lanes[next].turn == Turn::Straight) return next;
        return None;
    }
    void Seconds(float seconds)
    {
        for (float past = 0; past < seconds; past += Drivers::Tick) drivers.Step(now += Drivers::Tick);
    }
    float X(int car) const { return drivers.PlaceOf(car).position.x; }
};

TEST_F(DriverTest, WaitsForPeopleOnACrossingAndForWhoeverStandsInHisWay)
{
    std::vector<traffic::CrossingUse> uses(roads.crossings.size());
    drivers.crossings = &uses;
    const auto stripes = std::ranges::find_if(
        roads.crossings, [](const Crossing& each) { return std::abs(each.line.At(0).x + 100) < 1; });
    ASSERT_NE(stripes, roads.crossings.end());
    auto& use = uses[stripes - roads.crossings.begin()];
    use.AddPerson(0, stripes->line.Length());
    const int first = Add(-200), second = Add(-212);
    Seconds(25);
    EXPECT_NEAR(X(first), -100 - 1.5f - 2.2f - 1, 1) << "before the stripes";
    EXPECT_EQ(drivers.cars[first].reason, traffic::Reason::People);
    EXPECT_TRUE(drivers.cars[first].IsBraking());
    EXPECT_NEAR(X(first) - X(second), 4.4f + 2, 1) << "the next one keeps a distance";

    use.people = 0;
    traffic::Guest player; // stands across the lane
    player.position = {-60, 0, -2};
    player.way = engine::Forward;
    player.canBePassed = false;
    drivers.guests = {player};
    Seconds(20);
    EXPECT_GT(X(first), -75);
    EXPECT_LT(X(first), -60 - 0.9f - 2.2f);
    EXPECT_EQ(drivers.cars[first].reason, traffic::Reason::Player);

    drivers.guests.clear();
    Seconds(5);
    EXPECT_GT(X(first), -60) << "drives on when nothing holds him any more";

    drivers.OrdersFor(first).isHeld = true;
    Seconds(8);
    EXPECT_EQ(drivers.cars[first].speed, 0);
    drivers.OrdersFor(first).isHeld = false;
    Seconds(3);
    EXPECT_GT(drivers.cars[first].speed, 2);
}

TEST_F(DriverTest, KeepsOutOfAClosedPieceOfRoadAndLeavesIt)
{
    const int inside = Add(-60), outside = Add(-90);
    traffic::Guest closure;
    closure.position = {-60, 0, 0};
    closure.way = engine::Right;
    closure.form.length = 10;
    closure.form.width = 8;
    drivers.closures = {closure};
    Seconds(15);
    EXPECT_GT(X(inside), -50);
    EXPECT_LT(X(outside), -60 - 5 - 2.2f);
    EXPECT_GT(X(outside), -75);
    drivers.closures.clear();
    Seconds(5);
    EXPECT_GT(X(outside), -60);
}

TEST_F(DriverTest, StaysBehindWhoeverWaitsBeforeAClosedRoad)
{
    traffic::Guest closure, player;
    closure.position = {-40, 0, 0};
    closure.way = engine::Right;
    closure.form.length = 40;
    closure.form.width = 8;
    player.position = {-67, 0, -2};
    player.way = engine::Right;
    drivers.closures = {closure};
    drivers.guests = {player};
    const int car = Add(-100);
    Seconds(30);
    EXPECT_LT(X(car), -71);
    drivers.closures.clear();
    Seconds(30);
    EXPECT_GT(X(car), -40) << "goes round him once the road is free";
}

TEST_F(DriverTest, GetsHisTurnWhereAProcessionCrosses)
{
    std::vector<traffic::CrossingUse> uses(roads.crossings.size());
    drivers.crossings = &uses;
    const int car = Add(-130);
    for (int i = 0; i < 300; ++i)
    {
        for (auto& use : uses) // people who step onto the street as long as they may
            use.people = 0, use.carsTurn > 0 ? void() : use.AddPerson(0, 12);
        Seconds(Drivers::Tick);
    }
    EXPECT_GT(X(car), -90);
}

// However somebody stands in the only lane: others go round that car once nobody comes, and touch neither it nor each other.
TEST_F(DriverTest, GoesRoundWhoeverStandsInTheOnlyLane)
{
    struct Case
    {
        const char* how;
        Vector3 place, way;
        float behind = 50; // metres, the first one
    };
    for (const auto& [how, place, way, behind] :
         {Case{"parks at the kerb", {-150, 0, -2.9f}, engine::Right},
          Case{"stands in the lane", {-150, 0, -2}, engine::Right},
          Case{"stands across", {-150, 0, -2}, engine::Forward},
          Case{"shows his nose", {-150, 0, -5.8f}, engine::Forward},
          Case{"stops right before somebody, who backs up", {-150, 0, -2}, engine::Forward, 5}})
    {
        Drivers others(roads, 1);
        traffic::Guest player;
        player.position = place;
        player.way = way;
        others.guests = {player};
        const int first = others.Add({}, roads.NearestLane({-150 - behind, 0, -2}, engine::Right));
        const int second =
            others.Add({.length = 10.3f, .width = 2.5f}, roads.NearestLane({-215, 0, -2}, engine::Right));
        const int comes = others.Add({}, roads.NearestLane({-60, 0, 2}, -engine::Right));
        for (int i = 0; i < 600; ++i)
        {
            others.Step(i * Drivers::Tick);
            for (int car : {first, second, comes})
                ASSERT_FALSE(Touch(others.PlaceOf(car), others.cars[car].form,
                                   {player.position, engine::LookRotation(player.way), 0}, player.form))
                    << how << " and is hit after " << i / 10 << " s";
            ASSERT_FALSE(Touch(others, first, comes) || Touch(others, second, comes)) << how;
        }
        EXPECT_GT(others.PlaceOf(first).position.x, -130) << how;
        EXPECT_GT(others.PlaceOf(second).position.x, -130) << how;
    }
}

// Twice he stands askew, thinks, and backs out into the lane; then he gives up, and the street isn't closed for good.
TEST_F(DriverTest, LeavesRoomBehindWhoeverParks)
{
    const struct
    {
        const char* how;
        float z, askew, behind; // metres; degrees to the right; metres to the next car
    } cases[] = {{"in the lane", -2, 0, 40},
                 {"in the lane, with somebody close", -2, 0, 8},
                 {"half in the spot", -3.6f, 25, 40},
                 {"half in the spot, with somebody close", -3.6f, 25, 9},
                 {"with the tail at the kerb", -4.6f, 30, 60}};
    for (const auto& [how, z, askew, behind] : cases)
    {
        Drivers others(roads, 1);
        traffic::Guest player;
        player.position = {-150, 0, z};
        player.way = engine::AngleAxis(askew, engine::Up) * engine::Right;
        player.mayBackUp = true;
        const int first = others.Add({}, roads.NearestLane({-150 - behind, 0, -2}, engine::Right));
        const int second = others.Add({}, roads.NearestLane({-230, 0, -2}, engine::Right));
        for (int i = 0; i < 900; ++i)
        {
            constexpr float Thinks = 6, Backs = 3, Again = 3; // seconds
            const float now = std::fmod(static_cast<float>(i) * Drivers::Tick, Thinks + Backs + Again);
            const bool tries = i < 2 * static_cast<int>((Thinks + Backs + Again) / Drivers::Tick);
            player.backs = tries && now > Thinks && now < Thinks + Backs ? 1.8f : 0;
            player.speed = tries && now > Thinks + Backs ? 1.8f : 0;
            player.position += player.way * (player.speed - player.backs) * Drivers::Tick;
            if (others.guests.empty()) others.guests = {player};
            traffic::Guest& known = others.guests[0];
            known.position = player.position, known.way = player.way, known.speed = player.speed;
            known.backs = player.backs, known.mayBackUp = true;
            others.Step(i * Drivers::Tick);
            for (int car : {first, second})
                ASSERT_FALSE(Touch(others.PlaceOf(car), others.cars[car].form,
                                   {player.position, engine::LookRotation(player.way), 0}, player.form))
                    << how << " and is hit after " << i / 10 << " s";
        }
        EXPECT_GT(others.PlaceOf(second).position.x, -140) << how;
    }
}

// He backs in, thinks, pulls out a little and tries again. Nobody comes up beside the gap in the meantime, also where a lorry on the
// other side leaves no room to get past.
TEST_F(DriverTest, StaysBehindTheGapThatSomebodyBacksInto)
{
    struct Pose
    {
        float x, z, left; // metres; degrees
    };
    constexpr Pose Tries[] = {{-142.5f, -2, 0},     {-148.5f, -4.2f, 35}, {-145, -2.6f, 15},
                              {-149.5f, -4.4f, 30}, {-146, -2.6f, 15},    {-149, -4.4f, 20}};
    constexpr float Gap = -150, Moves = 4; // where its middle is; seconds from one pose to the next
    for (const float thinks : {4, 13})
        for (const float behind : {25, 60})
        {
            Drivers others(roads, 1);
            const int first = others.Add({}, roads.NearestLane({Gap - behind, 0, -2}, engine::Right));
            traffic::Guest player, lorry;
            player.mayBackUp = true;
            player.spot = {Gap, 0, -5};
            player.position = {Tries[0].x, 0, Tries[0].z};
            lorry.position = {Gap, 0, 2};
            lorry.way = -engine::Right;
            lorry.isThing = true;
            others.guests = {player, lorry};
            for (float now = 0; now < (thinks + Moves) * 5; now += Drivers::Tick)
            {
                const int last = static_cast<int>(now / (thinks + Moves));
                const float share = engine::Clamp01((std::fmod(now, thinks + Moves) - thinks) / Moves);
                const auto& [x, z, left] = Tries[last];
                const Pose& next = Tries[last + 1];
                traffic::Guest& known = others.guests[0];
                const Vector3 was = known.position;
                known.position = {engine::Lerp(x, next.x, share), 0, engine::Lerp(z, next.z, share)};
                known.way = engine::AngleAxis(-engine::Lerp(left, next.left, share), engine::Up) * engine::Right;
                const float speed = glm::dot(known.position - was, known.way) / Drivers::Tick;
                known.speed = std::max(speed, 0.0f), known.backs = std::max(-speed, 0.0f);
                others.Step(now);
                const float nose = others.PlaceOf(first).position.x + others.cars[first].form.length / 2;
                ASSERT_LT(nose, Gap - city::Bay::Length / 2 - 2) << "after " << now << " s, from " << behind << " m";
            }
        }
}

// Around a lorry, on their lane: one that is still far waits before it, and one that is already there drives back.
TEST_F(DriverTest, MakesRoomForWhoeverComesOutOfANarrowPlace)
{
    for (const float ahead : {90, 45, 22})
    {
        Drivers others(roads, 1);
        traffic::Guest lorry, player;
        lorry.position = {-150, 0, -2};
        lorry.way = player.way = engine::Right;
        lorry.form.length = 7;
        lorry.isThing = true;
        player.position = {-153, 0, 1.3f};
        const int comes = others.Add({}, roads.NearestLane({player.position.x + ahead, 0, 2}, -engine::Right));
        for (int i = 0; i < 500 && player.position.x < -100; ++i)
        {
            constexpr float Behind = -143, Ramp = 13; // where he turns back, and how long that takes
            const float next = player.position.x + 4 * Drivers::Tick;
            const Vector3 there = {next, 0, engine::Lerp(1.3f, -2, engine::Clamp01((next - Behind) / Ramp))};
            const bool isFree =
                !Touch(others.PlaceOf(comes), others.cars[comes].form,
                       {there + engine::Right * 1.5f, engine::LookRotation(player.way), 0}, player.form);
            player.speed = isFree && i > 20 ? 4 : 0;
            if (player.speed > 0) player.position = there;
            others.guests = {player, lorry};
            others.Step(i * Drivers::Tick);
        }
        EXPECT_GE(player.position.x, -100) << "one came from " << ahead << " m ahead";
    }
}

TEST_F(DriverTest, GetsPastWhoWontDriveOnAndLetsABlueLightPass)
{
    const CityMap wide = MapOf("street \"Wide\" kind=Main lanes=2 -300,0 300,0");
    Drivers others(wide.roads, 1);
    auto placeAt = [&](float x) { return wide.roads.NearestLane({x, 0, -6}, engine::Right); };
    traffic::Guest player;
    player.position = wide.roads.PositionOf(placeAt(-100));
    player.way = engine::Right;
    others.guests = {player};
    const int late = others.Add({}, placeAt(-130));
    for (int i = 0; i < 400; ++i)
    {
        others.Step(i * Drivers::Tick);
        const Vector3 apart = others.PlaceOf(late).position - player.position;
        ASSERT_TRUE(std::abs(apart.x) > 4.3f || std::abs(apart.z) > 1.9f) << "through him";
    }
    EXPECT_GT(others.PlaceOf(late).position.x, -50);

    for (const traffic::CarForm& form : {traffic::CarForm{}, {.length = 11, .width = 2.5f}}) // a car, and a bus
    {
        Drivers town(roads, 1);
        const int slow = town.Add(form, roads.NearestLane({-255, 0, -2}, engine::Right));
        const int urgent = town.Add({.length = 5, .width = 1.95f}, roads.NearestLane({-270, 0, -2}, engine::Right));
        town.OrdersFor(slow).topSpeed = 6;
        town.OrdersFor(urgent).isUrgent = true;
        for (int i = 0; i < 300; ++i)
        {
            town.Step(i * Drivers::Tick);
            ASSERT_FALSE(Touch(town, slow, urgent)) << form.width << " m wide";
        }
        EXPECT_GT(town.PlaceOf(urgent).position.x, town.PlaceOf(slow).position.x + 20) << form.width << " m wide";
    }

    // Nor do they touch where the siren is turned off beside the other one.
    Drivers calm(roads, 1);
    const int slow = calm.Add({}, roads.NearestLane({-255, 0, -2}, engine::Right));
    const int police = calm.Add({}, roads.NearestLane({-270, 0, -2}, engine::Right));
    calm.OrdersFor(slow).topSpeed = 6;
    for (int i = 0; i < 300; ++i)
    {
        calm.OrdersFor(police).isUrgent = calm.cars[police].at < calm.cars[slow].at;
        calm.Step(i * Drivers::Tick);
        ASSERT_FALSE(Touch(calm, slow, police)) << i;
    }
    EXPECT_GT(calm.cars[police].at, calm.cars[slow].at + 5);
    EXPECT_EQ(calm.cars[police].pulled, 0);

    // Nor where it comes past just as both drive into a junction.
    const int over = LaneAfter(Add(20));
    const Lane& way = roads.lanes[over];
    double green = 0;
    while (roads.SignalAt(way.junction, way.signal, green) != Signal::Green) green += 1;
    for (float behind = 8; behind < 30; behind += 2)
    {
        Drivers town(roads, 1);
        const int first = town.Add({}, roads.NearestLane({78, 0, -2}, engine::Right), 3);
        const int urgent =
            town.Add({.length = 5, .width = 1.95f}, roads.NearestLane({78 - behind, 0, -2}, engine::Right), 8);
        town.OrdersFor(urgent).isUrgent = true;
        for (const int car : {first, urgent}) town.SetRoute(car, {over});
        for (int i = 0; i < 150; ++i)
        {
            town.Step(green + i * Drivers::Tick);
            ASSERT_FALSE(Touch(town, first, urgent)) << behind << " m behind";
        }
        EXPECT_GT(town.PlaceOf(urgent).position.x, town.PlaceOf(first).position.x) << behind << " m behind";
    }

    // Who stands at the edge has made way, in a car, in a coach and in a lorry with its trailer.
    for (const auto& [length, width, right] : {std::tuple(4.4f, 1.8f, 0.5f), {12, 2.44f, 0.4f}, {18, 2.55f, 0.6f}})
    {
        Drivers town(roads, 1);
        player.form = {.length = length, .width = width};
        player.position = {-150, 0, -2 - right};
        town.guests = {player};
        const int ambulance = town.Add({.length = 5, .width = 1.95f}, roads.NearestLane({-190, 0, -2}, engine::Right));
        town.OrdersFor(ambulance).isUrgent = true;
        for (int i = 0; i < 150; ++i)
        {
            town.Step(i * Drivers::Tick);
            ASSERT_FALSE(Touch(town.PlaceOf(ambulance), town.cars[ambulance].form,
                               {player.position, engine::LookRotation(player.way), 0}, player.form))
                << length << " m long";
        }
        EXPECT_GT(town.PlaceOf(ambulance).position.x, -130) << length << " m long";
    }

    // Also right behind a junction, beside those who wait before it on the other side, or once these have gone.
    traffic::Guest coach = player;
    coach.form = {.length = 12, .width = 2.55f};
    coach.position = {116, 0, -2.5f};
    for (const auto& [first, apart] : {std::pair(130, 25), {118, 12}, {118, 7}})
    {
        Drivers queue(roads, 1);
        queue.guests = {coach};
        const int behind = queue.Add({.length = 5, .width = 1.95f}, roads.NearestLane({20, 0, -2}, engine::Right), 10);
        queue.OrdersFor(behind).isUrgent = true;
        queue.SetRoute(behind, {over});
        for (int x = first; x < 280; x += apart) queue.Add({}, roads.NearestLane({float(x), 0, 2}, -engine::Right));
        for (int z = 20; z < 100; z += 15)
            for (const Vector3& way : {-engine::Forward, engine::Forward})
                queue.Add({}, roads.NearestLane(Vector3(100, 0, 0) + RightOf(way) * 2.0f - way * float(z), way));
        for (int i = 0; i < 400; ++i)
        {
            queue.Step(i * Drivers::Tick);
            ASSERT_FALSE(Touch(queue.PlaceOf(behind), queue.cars[behind].form,
                               {coach.position, engine::LookRotation(coach.way), 0}, coach.form));
            for (int other = behind + 1; other < std::ssize(queue.cars); ++other)
                ASSERT_FALSE(Touch(queue, behind, other)) << apart << " m apart, after " << i / 10 << " s";
        }
        EXPECT_GT(queue.PlaceOf(behind).position.x, 130) << apart << " m apart";
    }

    // And where he changes into the lane on the right for it, slowly.
    for (const float begun : {0.6f, 0.9f}) // metres, as it comes
    {
        Drivers two(wide.roads, 1);
        coach.way = engine::Normalized({1, 0, -0.15f});
        coach.position = Vector3(-150, 0, -2 - begun);
        coach.speed = 4.4f;
        const int comes =
            two.Add({.length = 5, .width = 1.95f}, wide.roads.NearestLane({-186, 0, -2}, engine::Right), 20);
        two.OrdersFor(comes).isUrgent = true;
        for (int i = 0; coach.position.z > -6; ++i)
        {
            coach.position += coach.way * coach.speed * Drivers::Tick;
            two.guests.resize(1, coach);
            two.guests[0].position = coach.position;
            two.Step(i * Drivers::Tick);
            ASSERT_FALSE(Touch(two.PlaceOf(comes), two.cars[comes].form,
                               {coach.position, engine::LookRotation(coach.way), 0}, coach.form))
                << begun;
        }
        EXPECT_GT(two.PlaceOf(comes).position.x, coach.position.x) << begun;
    }

    // It keeps off those in a lane beside that one.
    Drivers busy(wide.roads, 1);
    player.position = wide.roads.PositionOf(placeAt(-100)) + engine::Vector3(0, 0, -0.4f);
    busy.guests = {player};
    const int ambulance = busy.Add({.length = 5, .width = 1.95f}, placeAt(-140));
    const int waits = busy.Add({}, wide.roads.NearestLane({-105, 0, -2}, engine::Right));
    busy.OrdersFor(ambulance).isUrgent = busy.OrdersFor(waits).isHeld = true;
    for (int i = 0; i < 150; ++i)
    {
        busy.Step(i * Drivers::Tick);
        ASSERT_FALSE(Touch(busy, ambulance, waits));
    }
    EXPECT_GT(busy.PlaceOf(ambulance).position.x, -80);
}

// Those who have made way behind something that stands there get past it, too, and the siren meets nobody.
TEST_F(DriverTest, GetsRoundWhatStandsThereWhereHeHasMadeWay)
{
    const struct
    {
        const char* what;
        float right; // metres, of what stands there
        bool isThing;
        int behind;
        float oncoming;       // metres from one to the next; 0: none
        int bus = city::None; // which of those behind
    } cases[] = {{"a player at the edge", 0.7f, false, 2, 0},
                 {"a player before a queue", 0.7f, false, 4, 0},
                 {"a broken-down car", 0, true, 3, 0},
                 {"one before a bus", 0.7f, true, 4, 12, 2},
                 {"one while others come", 0.9f, true, 1, 12}};
    for (const auto& each : cases)
    {
        Drivers town(roads, 1);
        traffic::Guest stands;
        stands.position = {-60, 0, -2 - each.right};
        stands.way = engine::Right;
        stands.isThing = each.isThing;
        town.guests = {stands};
        const auto add = [&](float x, const Vector3& way, const traffic::CarForm& form = {}) {
            return town.Add(form, roads.NearestLane({x, 0, -2 * way.x}, way));
        };
        const traffic::CarForm bus{.length = 10.3f, .width = 2.5f, .axles = 6, .power = 1.3f};
        float front = -66;
        for (int i = 0; i < each.behind; ++i)
        {
            const traffic::CarForm form = i == each.bus ? bus : traffic::CarForm{};
            add(front - form.length / 2, engine::Right, form);
            front -= form.length + 2.6f;
        }
        for (float x = -20; each.oncoming > 0 && x < 80; x += each.oncoming) add(x, -engine::Right);
        const int police = town.Add({.length = 5, .width = 1.95f}, roads.NearestLane({-190, 0, -2}, engine::Right), 10);
        std::string accident;
        for (int i = 0; i < 1200 && accident.empty(); ++i)
        {
            town.OrdersFor(police).isUrgent = i < 350 || town.cars[police].pulled != 0;
            town.Step(i * Drivers::Tick);
            accident = FindAccident(town);
        }
        EXPECT_EQ(accident, "") << each.what;
    }
}

TEST_F(DriverTest, DoesntStandInAJunctionBeforeWhichHeCouldntStop)
{
    const LanePlace before = roads.NearestLane({60, 0, -2}, engine::Right);
    const int straight = LaneAfter(Add(60));
    const Lane& way = roads.lanes[straight];
    const auto isRed = [&](double at) { return roads.SignalAt(way.junction, way.signal, at) == Signal::Red; };
    double now = 0;
    while (!isRed(now) || !isRed(now + 10)) now += 1;
    Drivers town(roads, 1);
    const int hasty = town.Add({}, {before.lane, roads.lanes[before.lane].stopLine - 12}, 20);
    town.SetRoute(hasty, {straight});
    for (int i = 0; i < 100; ++i) town.Step(now + i * Drivers::Tick);
    EXPECT_GT(town.PlaceOf(hasty).position.x, 125);
}

// Whoever turns left waits in the middle for people on foot. Meanwhile a police car has crossed at red, and finds him in its way.
TEST_F(DriverTest, DrivesOnInTheMiddleOfAJunctionPastOneThatWaitsForHim)
{
    const auto turnLeft = [&](const Vector3& place, const Vector3& way, float toLine) {
        const Lane& lane = roads.lanes[roads.NearestLane(place, way).lane];
        const int left = *std::ranges::find(lane.next, Turn::Left, [&](int next) { return roads.lanes[next].turn; });
        const int car = drivers.Add({}, {roads.lanes[left].before[0], lane.stopLine - toLine}, 8);
        drivers.SetRoute(car, {left});
        return car;
    };
    const int car = turnLeft({60, 0, -2}, engine::Right, 18), police = turnLeft({102, 0, -50}, engine::Forward, 12);
    drivers.OrdersFor(police).isUrgent = true;
    std::vector<traffic::CrossingUse> uses(roads.crossings.size());
    drivers.crossings = &uses;
    const Lane& way = roads.lanes[drivers.cars[car].next[0]];
    for (const traffic::CrossingAhead& ahead : drivers.facts.crossings[way.next[0]])
        uses[ahead.crossing].AddPerson(0, 10);
    while (roads.SignalAt(way.junction, way.signal, now) != Signal::Green) now += Drivers::Tick;
    Seconds(12);
    uses.assign(uses.size(), {});
    Seconds(30);
    EXPECT_GT(drivers.PlaceOf(car).position.z, 50);
    EXPECT_LT(X(police), 50);
}

TEST_F(DriverTest, IsNotStoppedByWhoeverDrivesCloseBehindHim)
{
    const int car = Add(-250);
    traffic::Guest player;
    player.way = engine::Right;
    for (int i = 0; i < 150; ++i)
    {
        const float before = drivers.cars[car].speed;
        player.position = drivers.PlaceOf(car).position - engine::Right * 5.4f; // a metre between them
        player.speed = before;
        drivers.guests = {player};
        Seconds(Drivers::Tick);
        ASSERT_GT(drivers.cars[car].speed, before - 0.5f) << "after " << i / 10 << " s";
    }
    EXPECT_GT(drivers.cars[car].speed, 10);
}

// The player holds the gas down behind a car, bounces off, and rolls into it again.
TEST_F(DriverTest, DrivesOnHoweverOftenItIsPushed)
{
    const int car = Add(-250);
    traffic::Guest player;
    player.way = engine::Right;
    const auto push = [&](float seconds) {
        for (int i = 0; i < static_cast<int>(seconds / Drivers::Tick); ++i)
        {
            const bool touches = i % 10 < 5;
            player.speed = touches ? drivers.cars[car].speed + 2 : 0;
            player.position = drivers.PlaceOf(car).position - engine::Right * (touches ? 4.45f : 4.8f);
            drivers.guests = {player};
            Seconds(Drivers::Tick);
        }
    };
    push(2.5f);
    EXPECT_LT(drivers.cars[car].speed, 0.1f) << "the driver has to get over it";
    push(12);
    EXPECT_GT(drivers.cars[car].speed, 5);

    drivers.guests.clear();
    Seconds(8);
    push(5);
    EXPECT_GT(drivers.cars[car].speed, 5) << "it was the same accident";
}

TEST_F(DriverTest, SlidesALittleInBendsWhereItSnows)
{
    const CityMap bend = MapOf("street \"Bend\" kind=Main -300,0 0,0 0,300"); // to the left
    float took[2] = {},
          inward[2] = {}; // seconds; degrees that the head turns farther into the bend than the car, on average
    for (const bool snows : {false, true})
    {
        Drivers others(bend.roads, 1);
        others.grip = snows ? 0.5f : 1;
        const int car = others.Add({}, bend.roads.NearestLane({-100, 0, -2}, engine::Right));
        ASSERT_NE(car, None);
        int steps = 0;
        for (Vector3 last{0}, here{0}; here.z < 80 && took[snows] < 60; took[snows] += Drivers::Tick)
        {
            others.Step(took[snows]);
            last = std::exchange(here, others.PlaceOf(car).position);
            if (here.z < 0 || here.z > 20) continue;
            inward[snows] -=
                engine::SignedAngle(here - last, others.PlaceOf(car).rotation * engine::Forward, engine::Up);
            ++steps;
        }
        inward[snows] /= static_cast<float>(steps);
    }
    EXPECT_GT(took[1], took[0] * 1.05f);
    EXPECT_GT(inward[1], inward[0] + 1);
    EXPECT_LT(inward[1], inward[0] + 7);
}

// Of those on the lane that goes on, the first that can stop gently does so; the car doesn't wait for ever.
TEST_F(DriverTest, LetsInWhoeverSignalsWhereHisLaneIsClosed)
{
    const CityMap wide = MapOf("street \"Wide\" kind=Main lanes=2 -300,0 300,0");
    for (const bool isClosed : {true, false})
    {
        Drivers others(wide.roads, 1);
        auto placeAt = [&](float x, float z) { return wide.roads.NearestLane({x, 0, z}, engine::Right); };
        traffic::Guest player, cones;
        player.position = wide.roads.PositionOf(placeAt(-100, -6));
        player.way = cones.way = engine::Right;
        player.indicates = -1;
        cones.position = wide.roads.PositionOf(placeAt(isClosed ? -85 : 200, -6));
        cones.isThing = true;
        others.guests = {player, cones};
        std::vector<int> cars;
        for (const float x : {-104, -150, -165, -180}) cars.push_back(others.Add({}, placeAt(x, -2)));
        const auto passed = [&] {
            return std::ranges::count_if(cars, [&](int car) { return others.PlaceOf(car).position.x > -100; });
        };
        for (int i = 0; i < 120; ++i) others.Step(i * Drivers::Tick);
        EXPECT_EQ(passed(), isClosed ? 1 : 4);
        for (int i = 120; i < 400; ++i) others.Step(i * Drivers::Tick);
        EXPECT_GT(passed(), 1);
    }
}

// Where cars come without end, some stop for a player who has waited at the corner; and drive on when the player stays there.
TEST_F(DriverTest, LetsInAPlayerWhoFindsNoGap)
{
    const CityMap town = MapOf("street \"Long\" kind=Main -300,0 300,0\n"
                               "street \"Side\" 0,-200 0,0\n");
    Drivers others(town.roads, 1);
    const LanePlace side = town.roads.NearestLane({2, 0, -100}, engine::Forward);
    ASSERT_EQ(town.roads.lanes[side.lane].rule, Rule::Yield);
    const LanePlace line{side.lane, town.roads.lanes[side.lane].line.Length() - 3};
    traffic::Guest player;
    player.position = town.roads.PositionOf(line);
    player.way = town.roads.WayOf(line);
    player.indicates = -1;
    others.guests = {player};
    constexpr float Corner = 35;  // metres
    float free = Never, held = 0; // when the player may first go; for how long others stood later
    for (float now = 0; now < 120; now += Drivers::Tick)
    {
        for (const float way : {-1.0f, 1.0f})
            others.Add({}, town.roads.NearestLane({-280 * way, 0, -2 * way}, engine::Right * way));
        for (int i = 0; i < std::ssize(others.cars); ++i)
            if (others.cars[i].lane != None && std::abs(others.PlaceOf(i).position.x) > 285) others.Remove(i);
        others.Step(now);
        const bool isFree = std::ranges::none_of(others.cars, [&](const Driver& car) {
            return car.lane != None && car.speed > 1 && std::abs(town.roads.PositionOf({car.lane, car.at}).x) < Corner;
        });
        if (isFree && now > 25) free = std::min(free, now);
        if (isFree && now > 75) held += Drivers::Tick;
    }
    EXPECT_LT(free, 40);
    EXPECT_LT(held, 1) << "the player has parked there";
}

// On a main road, where he lets those from the front go first.
TEST_F(DriverTest, WaitsBehindAPlayerWhoIsAboutToTurnLeft)
{
    const CityMap town = MapOf("street \"Long\" kind=Main -300,0 300,0\n"
                               "street \"Side\" 0,-200 0,0\n");
    for (const bool signals : {true, false})
    {
        Drivers others(town.roads, 1);
        const LanePlace main = town.roads.NearestLane({100, 0, 2}, -engine::Right);
        const LanePlace line{main.lane, town.roads.lanes[main.lane].line.Length() - 4};
        traffic::Guest player;
        player.position = town.roads.PositionOf(line);
        player.way = town.roads.WayOf(line);
        player.indicates = signals ? -1 : 0;
        others.guests = {player};
        const int car = others.Add({}, town.roads.NearestLane({40, 0, 2}, -engine::Right));
        for (float now = 0; now < 25; now += Drivers::Tick) others.Step(now);
        EXPECT_EQ(others.PlaceOf(car).position.x > player.position.x, signals);
    }
}

// Nobody begins to change lanes beside cones, where it would stay for ever, or waits to do so in a junction, or beside a bus lane.
TEST_F(DriverTest, AllGetPastWhereOneOfTwoLanesIsClosed)
{
    struct Case
    {
        const char* cross;
        float closed;
        bool hasBusLane; // the other one
    };
    for (const auto& [cross, closed, hasBusLane] :
         {Case{"", -6, false}, Case{"street \"Cross\" -30,-200 -30,200\n", -6, false}, Case{"", -2, true}})
    {
        SCOPED_TRACE(fmt::format("{}cones at {}", cross, closed));
        const CityMap wide = MapOf(std::string("street \"Wide\" kind=Main lanes=2 -300,0 300,0\n") + cross);
        auto placeAt = [&](float x, float z) { return wide.roads.NearestLane({x, 0, z}, engine::Right); };
        const traffic::Guest cones = ConesAt(wide.roads.PositionOf(placeAt(0, closed)));
        for (float gap = 8; gap < 24; gap += 1.5f)
        {
            Drivers others(wide.roads, 1);
            others.guests = {cones};
            if (hasBusLane) others.busLanes = {{placeAt(0, -6).lane, Never}};
            for (const float z : {-6, -2}) // a slow column in each lane
                for (int i = 0; i < 6; ++i)
                    if (const int car = others.Add({}, placeAt(-24 - static_cast<float>(i) * gap - z, z)); car != None)
                        others.OrdersFor(car).topSpeed = 4.5f;
            for (int i = 0; i < 1200; ++i) others.Step(i * Drivers::Tick);
            const auto isStuck = [](const Driver& car) { return car.lane != None && car.stood > 60; };
            EXPECT_EQ(std::ranges::count_if(others.cars, isStuck), 0) << gap << " m apart";
        }
    }
}

// Road works begin while one comes over to the right: it may stand before them with its tail still in the other lane.
TEST_F(DriverTest, TurnsBackWhereTheLaneToWhichItChangesIsClosed)
{
    const CityMap wide = MapOf("street \"Wide\" kind=Main lanes=2 -300,0 300,0\n"
                               "street \"On\" kind=Main 300,0 500,0");
    auto placeAt = [&](float x, float z) { return wide.roads.NearestLane({x, 0, z}, engine::Right); };
    for (float ahead = 15; ahead < 60; ahead += 1) // metres, from the middle of a bus to them
    {
        Drivers others(wide.roads, 1);
        const int bus = others.Add({}, placeAt(-200, -2), 10), next = others.Add({}, placeAt(-215, -2), 10);
        others.OrdersFor(bus).isBus = true; // rather on the right
        double now = 0;
        while (now < 20 && !others.cars[bus].IsChanging()) others.Step(now += Drivers::Tick);
        ASSERT_TRUE(others.cars[bus].IsChanging());
        const float begins = others.PlaceOf(bus).position.x + ahead;
        others.guests = {ConesAt(wide.roads.PositionOf(placeAt(begins + 12, -6)))};
        for (int i = 0; i < 600; ++i) others.Step(now += Drivers::Tick);
        for (const int car : {bus, next})
            EXPECT_GT(others.PlaceOf(car).position.x, begins + 24) << "from " << ahead << " m before them";
    }
}

// In the right one of two lanes, with a column on the other that has no gaps.
TEST_F(DriverTest, IsLetPastAPlayerByACarOfTheColumnBesideHim)
{
    const CityMap wide = MapOf("street \"Wide\" kind=Main lanes=2 -300,0 300,0");
    const auto placeAt = [&](float x, float z) { return wide.roads.NearestLane({x, 0, z}, engine::Right); };
    for (const float pace : {3.0f, 5.0f, 7.0f})
    {
        SCOPED_TRACE(pace);
        Drivers others(wide.roads, 1);
        traffic::Guest player;
        player.position = wide.roads.PositionOf(placeAt(0, -6));
        player.way = -engine::Right;
        others.guests = {player};
        const int waits = others.Add({}, placeAt(-20, -6));
        for (float x = -280; x < 20; x += 6 + pace * 1.3f) others.Add({}, placeAt(x, -2));
        float past = 0;
        for (; past < 90 && others.PlaceOf(waits).position.x < 10; past += Drivers::Tick)
        {
            for (int car = 0; car < std::ssize(others.cars); ++car) others.OrdersFor(car).topSpeed = pace;
            others.Add({}, placeAt(-290, -2));
            others.Step(past);
        }
        EXPECT_LT(past, 40);
    }
}

// Where cones end one of two full lanes, cars go on one by one, from each lane in turn.
TEST_F(DriverTest, MergeLikeAZipWhereOneOfTwoFullLanesEnds)
{
    constexpr std::pair<int, float> Cases[] = {{50, -6}, {100, -6}, {50, -2}}; // km/h; where the cones are
    for (const auto& [speed, closed] : Cases)
    {
        SCOPED_TRACE(closed);
        const CityMap wide = MapOf(fmt::format("street \"Wide\" kind=Main lanes=2 speed={} -400,0 400,0\n"
                                               "street \"On\" kind=Main 400,0 600,0",
                                               speed));
        auto placeAt = [&](float x, float z) { return wide.roads.NearestLane({x, 0, z}, engine::Right); };
        const traffic::Guest cones = ConesAt(wide.roads.PositionOf(placeAt(0, closed)));
        Drivers others(wide.roads, 1);
        others.guests = {cones};
        std::vector<bool> isRight;
        std::string order; // of those that get past
        for (float now = 0; now < 300; now += Drivers::Tick)
        {
            for (const float z : {-6, -2}) // more of them than can pass
                others.Add({}, placeAt(-385, z), 8);
            others.Step(now);
            isRight.resize(others.cars.size());
            for (int car = 0; car < std::ssize(others.cars); ++car)
            {
                if (others.cars[car].lane == None) continue;
                ASSERT_LT(others.cars[car].stood, 20) << speed << " km/h, after " << now << " s";
                const float moved = others.cars[car].moved;
                const Vector3 here = others.PlaceOf(car).position;
                if (here.x < -60) isRight[car] = here.z < -4;
                if (here.x > 15 && here.x - moved <= 15) order += isRight[car] ? 'R' : 'L';
                if (here.x > 380) others.Remove(car);
            }
            ASSERT_EQ(FindAccident(others), "") << speed << " km/h, after " << now << " s";
        }
        int turns = 0;
        for (size_t i = 1; i < order.size(); ++i) turns += order[i] != order[i - 1];
        EXPECT_GT(order.size(), 50u) << speed << " km/h";
        EXPECT_GT(turns, order.size() * 3 / 4) << speed << " km/h: " << order;
    }
}

// In whichever lane it stands, and however near to the cones.
TEST_F(DriverTest, MergePastAPlayerThatStands)
{
    const CityMap wide = MapOf("street \"Wide\" kind=Main lanes=2 -300,0 300,0");
    auto placeAt = [&](float x, float z) { return wide.roads.NearestLane({x, 0, z}, engine::Right); };
    const traffic::Guest cones = ConesAt(wide.roads.PositionOf(placeAt(0, -6)));
    traffic::Guest player;
    player.way = engine::Right;
    for (const float z : {-2, -6})
        for (float x = -60; x < 16; x += 3)
        {
            player.position = wide.roads.PositionOf(placeAt(x, z));
            Drivers others(wide.roads, 1);
            others.guests = {player, cones};
            int past = 0;
            for (float now = 0; now < 90; now += Drivers::Tick)
            {
                for (const float lane : {-6, -2}) others.Add({}, placeAt(-185, lane), 8);
                others.Step(now);
                ASSERT_EQ(FindAccident(others), "") << "player at " << x << "," << z << ", after " << now << " s";
                for (int car = 0; car < std::ssize(others.cars); ++car)
                {
                    if (others.cars[car].lane == None) continue;
                    const auto place = others.PlaceOf(car);
                    ASSERT_FALSE(Touch(place, others.cars[car].form,
                                       {player.position, engine::LookRotation(player.way), 0}, player.form))
                        << "player at " << x << "," << z << ", after " << now << " s";
                    if (place.position.x > 20) ++past, others.Remove(car);
                }
            }
            EXPECT_GT(past, 9) << "player at " << x << "," << z;
        }
}

// It lets one in, and is then slow to see that it is its turn.
TEST_F(DriverTest, ComeInAheadOfThePlayerOneByOne)
{
    constexpr float Dreams = 6; // seconds
    const CityMap wide = MapOf("street \"Wide\" kind=Main lanes=2 -300,0 300,0");
    auto placeAt = [&](float x, float z) { return wide.roads.NearestLane({x, 0, z}, engine::Right); };
    Drivers others(wide.roads, 1);
    others.guests = {{.way = engine::Right}, ConesAt(wide.roads.PositionOf(placeAt(0, -6)))};
    traffic::Guest& player = others.guests[0];
    for (const float x : {-30, -38, -46}) others.Add({}, placeAt(x, -6));
    float at = -60, since = 0; // metres, seconds
    std::ptrdiff_t ahead = 0;
    for (float now = 0; now < 60 && at < 0; now += Drivers::Tick)
    {
        player.speed = ahead == 0 ? 2.5f : since < Dreams ? 0.0f : 3.0f;
        player.position = wide.roads.PositionOf(placeAt(at += player.speed * Drivers::Tick, -2));
        others.Step(now);
        ahead = std::ranges::count_if(others.cars, [&](const Driver& car) {
            return car.lane == player.place.lane && car.at > player.place.distance;
        });
        since += ahead > 0 ? Drivers::Tick : 0;
    }
    EXPECT_EQ(ahead, 1);
}

TEST_F(DriverTest, LeavesABusLaneToTheBuses)
{
    const CityMap wide = MapOf("street \"Wide\" kind=Main lanes=2 -300,0 300,0\n"
                               "street \"Cross\" kind=Main 0,-200 0,200\n"
                               "street \"Last\" kind=Main 255,-200 255,200\n");
    Drivers others(wide.roads, 1);
    const auto add = [&](float x, float z) {
        const int car = others.Add({}, wide.roads.NearestLane({x, 0, z}, engine::Right));
        for (int next : wide.roads.lanes[others.cars[car].lane].next)
            if (wide.roads.lanes[next].turn == Turn::Straight) others.SetRoute(car, {next});
        return car;
    };
    const int slow = add(60, -2), inside = add(60, -6), bus = add(-40, -6);
    const int busLane = others.cars[inside].lane;
    others.busLanes = {{busLane, Never}};
    others.OrdersFor(slow).topSpeed = 3;
    others.OrdersFor(bus).isBus = true;
    for (float x = -250; x < -60; x += 30)
        for (const float z : {-2.0f, -6.0f}) others.SetRoute(add(x, z), {});
    for (int i = 0; i < 600; ++i)
    {
        others.Step(i * Drivers::Tick);
        for (int car = 0; i > 80 && car < std::ssize(others.cars); ++car)
            ASSERT_TRUE(car == bus || others.cars[car].lane != busLane) << "after " << i / 10 << " s";
    }
    EXPECT_GT(others.PlaceOf(bus).position.x, others.PlaceOf(slow).position.x) << "it overtakes those who crawl";
}

TEST_F(DriverTest, HaltsAtABusStopAndGoesOn)
{
    const int bus = Add(-250);
    drivers.OrdersFor(bus).isBus = true;
    drivers.busStops = {roads.NearestLane({-180, 0, -2}, engine::Right)};
    Seconds(2); // it is on its way
    float stood = 0;
    for (int i = 0; i < 350; ++i)
    {
        Seconds(Drivers::Tick);
        if (drivers.cars[bus].stood == 0) continue;
        stood += Drivers::Tick;
        ASSERT_NEAR(X(bus), -180, 2);
    }
    EXPECT_NEAR(stood, 8, 1);
    EXPECT_GT(X(bus), -150);
}

TEST_F(DriverTest, HaltsAtATollBoothAndGoesOn)
{
    drivers.payStops = {roads.NearestLane({-180, 0, -2}, engine::Right)};
    const int first = Add(-250), second = Add(-262);
    for (const int car : {first, second})
    {
        float stood = 0;
        while (X(car) < -170 && now < 40)
        {
            Seconds(Drivers::Tick);
            if (std::abs(X(car) + 180) < 1) stood = std::max(stood, drivers.cars[car].stood);
        }
        EXPECT_NEAR(stood, 3, 0.5f);
    }
}

// It signals towards its bay, and out again; others drive past it, and let it out.
TEST_F(DriverTest, PullsIntoABusBayAndOutAgain)
{
    constexpr float Bay = 3; // metres to the right of the lane's middle
    LanePlace stop = roads.NearestLane({-150, 0, -2}, engine::Right);
    stop.apart = Bay;
    drivers.busStops = {stop};
    const int bus = drivers.Add({.length = 10.3f, .width = 2.5f}, roads.NearestLane({-220, 0, -2}, engine::Right));
    drivers.OrdersFor(bus).isBus = true;
    drivers.SetRoute(bus, {LaneAfter(bus)});
    std::vector<int> others;
    for (float x = -232; x > -285; x -= 12) others.push_back(Add(x));
    std::string signals; // each as it begins
    for (int i = 0; i < 500; ++i)
    {
        Seconds(Drivers::Tick);
        const Driver& its = drivers.cars[bus];
        const char signal = its.indicates > 0 ? 'R' : its.indicates < 0 ? 'L' : '-';
        if (signals.empty() || signals.back() != signal) signals += signal;
        if (its.stood > 1 && its.isHalting)
        {
            ASSERT_NEAR(drivers.PlaceOf(bus).position.z, -2 - Bay, 0.1f) << "all of it is off the lane";
            ASSERT_NEAR(X(bus), -150, 1);
        }
        for (const int other : others) ASSERT_FALSE(Touch(drivers, bus, other)) << "after " << i / 10 << " s";
    }
    EXPECT_EQ(signals, "-R-L-");
    EXPECT_GT(X(others.front()), X(bus)) << "didn't wait behind it";
    EXPECT_GT(X(bus), -100);
}

TEST_F(DriverTest, IsLetOutOfABusBayByAQueueWithoutAnEnd)
{
    LanePlace stop = roads.NearestLane({-150, 0, -2}, engine::Right);
    stop.apart = 3;
    drivers.busStops = {stop};
    const int bus = drivers.Add({.length = 10.3f, .width = 2.5f}, roads.NearestLane({-190, 0, -2}, engine::Right));
    drivers.OrdersFor(bus).isBus = true;
    drivers.SetRoute(bus, {LaneAfter(bus)});
    for (float x = -204; x > -290; x -= 10) Add(x);
    float past = 0;
    for (; past < 120 && X(bus) < -130; past += Drivers::Tick)
    {
        if (const int comes = drivers.Add({}, roads.NearestLane({-290, 0, -2}, engine::Right)); comes != None)
            drivers.SetRoute(comes, {LaneAfter(comes)});
        const bool isSlow = drivers.cars[bus].stood > 2;
        for (int car = 0; isSlow && car < std::ssize(drivers.cars); ++car)
            if (car != bus) drivers.OrdersFor(car).topSpeed = 1.5f;
        Seconds(Drivers::Tick);
    }
    EXPECT_LT(past, 60);
}

TEST_F(DriverTest, BusesShareNoBayAndPullOutPastWhoeverStandsThere)
{
    LanePlace stop = roads.NearestLane({-150, 0, -2}, engine::Right);
    stop.apart = 3;
    drivers.busStops = {stop};
    int buses[2];
    for (int& bus : buses)
    {
        const float x = &bus == buses ? -200 : -216;
        bus = drivers.Add({.length = 10.3f, .width = 2.5f}, roads.NearestLane({x, 0, -2}, engine::Right));
        drivers.OrdersFor(bus).isBus = true;
        drivers.SetRoute(bus, {LaneAfter(bus)});
    }
    traffic::Guest player; // beside its tail
    player.position = {-159, 0, -2};
    player.way = engine::Right;
    for (int i = 0; i < 600; ++i)
    {
        const bool stands = X(buses[1]) > -152 && drivers.cars[buses[1]].stood > 1;
        if (stands && drivers.guests.empty()) drivers.guests = {player};
        Seconds(Drivers::Tick);
        ASSERT_FALSE(Touch(drivers, buses[0], buses[1])) << "after " << i / 10 << " s";
    }
    EXPECT_FALSE(drivers.guests.empty());
    for (const int bus : buses) EXPECT_GT(X(bus), -120);
}

// Of a junction whose other street is empty, or not.
TEST_F(DriverTest, GetsGreenSoonerWhereNobodyElseComes)
{
    const int lane = roads.NearestLane({0, 0, -2}, engine::Right).lane;
    const Lane& way = roads.lanes[roads.lanes[lane].next[0]];
    const auto isGreen = [&](int group) { return roads.SignalAt(way.junction, group, now) == Signal::Green; };
    const int others = OthersThan(way.signal);
    for (const bool isCrossed : {false, true})
    {
        SCOPED_TRACE(isCrossed);
        while (isGreen(others)) now += Drivers::Tick;
        while (!isGreen(others)) now += Drivers::Tick;
        const int waits = Add(roads.PositionOf({lane, roads.lanes[lane].stopLine - 3}).x);
        traffic::Guest comes; // all the time
        comes.way = engine::Forward;
        comes.position = {102, 0, -30};
        comes.speed = 10;
        if (isCrossed) drivers.guests = {comes};
        float served = Never; // after so many seconds of green
        for (float past = 0; isGreen(others) && served == Never; past += Drivers::Tick)
        {
            Seconds(Drivers::Tick);
            if (const auto light = drivers.ServedLights(way.junction))
                if (light->light == Signal::Yellow) served = past;
        }
        EXPECT_EQ(served == Never, isCrossed) << served;
        if (!isCrossed) EXPECT_NEAR(served, 5, 1);
        drivers.Remove(waits);
    }
}

TEST_F(DriverTest, FindsTheLightStillGreenWhereNobodyElseWantsToGo)
{
    const int lane = roads.NearestLane({0, 0, -2}, engine::Right).lane;
    const Lane& way = roads.lanes[roads.lanes[lane].next[0]];
    const int others = OthersThan(way.signal);
    const auto staysGreen = [&] {
        while (roads.SignalAt(way.junction, others, now) == Signal::Green) now += 1;
        while (roads.SignalAt(way.junction, others, now) != Signal::Green) now += 1;
        while (roads.SignalAt(way.junction, others, now) == Signal::Green)
        {
            Seconds(Drivers::Tick);
            if (const auto light = drivers.ServedLights(way.junction)) return light->light == Signal::Green;
        }
        return false;
    };
    EXPECT_TRUE(staysGreen());
    Add(roads.PositionOf({lane, roads.lanes[lane].stopLine - 3}).x);
    EXPECT_FALSE(staysGreen());
}

TEST_F(DriverTest, StandsAtARedLightAndGoesWhenItIsGreen)
{
    const int car = Add(0);
    const int way = LaneAfter(car);
    const Lane& lane = roads.lanes[drivers.cars[car].lane];
    auto light = [&] { return roads.SignalAt(roads.lanes[way].junction, roads.lanes[way].signal, now); };
    while (light() != Signal::Yellow) now += 1;
    bool hasWaited = false;
    for (float past = 0; past < 60 && drivers.cars[car].lane != way; past += Drivers::Tick)
    {
        Seconds(Drivers::Tick);
        const bool isBehindLine = drivers.cars[car].at + 2.2f > lane.stopLine + 0.1f;
        ASSERT_FALSE(isBehindLine && light() == Signal::Red);
        hasWaited |= drivers.cars[car].stood > 1;
    }
    EXPECT_TRUE(hasWaited);
    EXPECT_EQ(drivers.cars[car].lane, way);
    EXPECT_EQ(light(), Signal::Green);
}

// The player has stood at the red light for long, and sets off a moment after it is green.
TEST_F(DriverTest, LetsThePlayerGoFirstBeforeHeTurnsLeft)
{
    const LanePlace opposite = roads.NearestLane({150, 0, 2}, -engine::Right);
    for (const float moment : {0.5f, 1.5f, 2.5f})
    {
        SCOPED_TRACE(moment);
        const int car = Add(60);
        const std::vector<int>& ways = roads.lanes[drivers.cars[car].lane].next;
        const int left = *std::ranges::find(ways, Turn::Left, [&](int way) { return roads.lanes[way].turn; });
        drivers.SetRoute(car, {left});
        traffic::Guest player;
        player.way = -engine::Right;
        player.position = roads.PositionOf({opposite.lane, roads.lanes[opposite.lane].stopLine - 3});
        drivers.guests = {player};
        auto light = [&] { return roads.SignalAt(roads.lanes[left].junction, roads.lanes[left].signal, now); };
        while (light() != Signal::Yellow) now += 1;
        while (light() != Signal::Green) Seconds(Drivers::Tick);
        Seconds(moment);
        traffic::Guest& guest = drivers.guests[0];
        while (guest.position.x > 60)
        {
            guest.speed = std::min(guest.speed + 2.5f * Drivers::Tick, 13.0f);
            guest.position += guest.way * guest.speed * Drivers::Tick;
            Seconds(Drivers::Tick);
            const auto [middle, turned, steer] = drivers.PlaceOf(car);
            const engine::Vector3 nose = middle + turned * engine::Forward * 2.2f;
            if (guest.position.x > nose.x) ASSERT_LT(nose.z, 1) << "in front of the player, at " << nose.x;
        }
        Seconds(8);
        EXPECT_GT(std::abs(drivers.PlaceOf(car).position.z), 8) << "then it goes on";
        drivers.Remove(car);
    }
}

// Wherever no signs stand, in the game's own city: the player comes from the right, and slows down to look.
TEST(Drivers, LetAPlayerFromTheRightGoFirst)
{
    constexpr float Nose = 2.2f, Gap = 2.5f; // metres, seconds
    const auto map = CityMap::Read(engine::resources::AssetFolder() / "resources/City/Town.city");
    const RoadGraph& roads = map->roads;
    Drivers others(roads, 1);
    int met = 0;
    const auto meet = [&](int from, int way, int other, int left, float ahead) {
        const Lane &own = roads.lanes[from], &its = roads.lanes[other];
        const float length = own.line.Length();
        const int car = others.Add({}, {other, its.line.Length() - ahead}, 7);
        others.SetRoute(car, {left});
        const Turn turn = roads.lanes[way].turn;
        others.guests = {{.speed = 8, .indicates = turn == Turn::Left ? -1 : turn == Turn::Right ? 1 : 0}};
        float at = length - 70, entered = Never, now = 0;
        for (; at + Nose < length + others.facts.MeetingOf(way, left).stretch.from; now += Drivers::Tick)
        {
            traffic::Guest& player = others.guests[0];
            const float wanted = at < length - 25 || at > length - 8 ? 8 : 4.5f;
            player.speed += std::clamp(wanted - player.speed, -4 * Drivers::Tick, 2 * Drivers::Tick);
            at += player.speed * Drivers::Tick;
            const Curve& line = at < length ? own.line : roads.lanes[way].line;
            player.position = line.At(at < length ? at : at - length);
            player.way = line.WayAt(at < length ? at : at - length);
            others.Step(now);
            const Driver& one = others.cars[car];
            if (one.lane == left && one.at + Nose > others.facts.MeetingOf(left, way).stretch.from)
                entered = std::min(entered, now);
        }
        others.Remove(car);
        ++met;
        EXPECT_FALSE(entered < now && now - entered < Gap)
            << roads.streets[own.street] << " and " << roads.streets[its.street] << ", from " << ahead << " m";
    };
    for (const Junction& junction : roads.junctions)
        for (int way : junction.ways)
            for (int left : junction.ways)
            {
                const int from = roads.lanes[way].before[0], other = roads.lanes[left].before[0];
                const auto isOpen = [&](int lane) {
                    return roads.lanes[lane].rule == Rule::RightFirst && roads.lanes[lane].line.Length() > 75;
                };
                if (way == left || !isOpen(from) || !isOpen(other)) continue;
                const traffic::Meeting& meets = others.facts.MeetingOf(left, way);
                if (!meets.yields || others.facts.MeetingOf(way, left).yields || !meets.stretch.IsThere()) continue;
                for (float ahead = 12; ahead < 75; ahead += 6) meet(from, way, other, left, ahead);
            }
    EXPECT_GT(met, 50);
}

TEST_F(DriverTest, SetsOffTogetherWithTheQueue)
{
    std::vector<int> queue;
    const int lane = roads.NearestLane({0, 0, -2}, engine::Right).lane;
    for (float x = roads.PositionOf({lane, roads.lanes[lane].stopLine - 4}).x; queue.size() < 9; x -= 7)
        queue.push_back(Add(x));
    const Lane& way = roads.lanes[LaneAfter(queue[0])];
    const auto isGreen = [&] { return roads.SignalAt(way.junction, way.signal, now) == Signal::Green; };
    while (isGreen()) now += 1;
    while (!isGreen()) Seconds(Drivers::Tick);
    while (isGreen()) Seconds(Drivers::Tick);
    const auto gone = std::ranges::count_if(queue, [&](int car) { return drivers.cars[car].lane != lane; });
    EXPECT_GE(gone, 6);
}

// In the middle of a junction, where the player lets those from the front go first before he turns left.
TEST_F(DriverTest, PassesAPlayerWhoWaitsToTurnLeft)
{
    const int car = Add(0);
    const Lane& way = roads.lanes[LaneAfter(car)];
    traffic::Guest player;
    player.way = -engine::Right;
    player.position = way.line.At(way.line.Length()) + engine::Vector3(-3, 0, 3.6f);
    player.indicates = -1;
    while (roads.SignalAt(way.junction, way.signal, now) != Signal::Green) now += 0.1;
    drivers.guests = {player};
    Seconds(13);
    EXPECT_GT(X(car), 115);
}
