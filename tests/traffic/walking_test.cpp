// How people on foot get along with each other, with roads and with the player's car.

#include "city/city.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "support/running_level.h"
#include "traffic/awkward_player.h"
#include "traffic/people/smart_pedestrian_controller.h"
#include "traffic/people/umbrella.h"
#include "vehicle/characters/character_toggle_mesh.h"
#include "vehicle/characters/main_character.h"
#include "vehicle/driving/custom_player_controller.h"

using namespace engine;
using traffic::Walker, traffic::Walking, traffic::Walkways;
using Doing = Walker::Doing;

namespace
{

// A round of pavements and one way over a road, which lies between z = 0 and z = 8.
class CrossingTest : public testing::Test
{
protected:
    CrossingTest()
    {
        one.Enter(round, 3, false, 10); // towards the kerb at the origin
        walking.walkers = {&one};
    }

    bool IsOnRoad() const { return one.position.z > 0.1f && one.position.z < 7.9f && std::abs(one.position.x) < 3; }

    // Until that happens; how long it took.
    template <class F>
    float Until(F&& happens, float most = 60)
    {
        constexpr float Frame = 0.02f;
        float seconds = 0;
        for (; seconds < most && !happens(); seconds += Frame)
        {
            if (walking.player) walking.player->position += walking.player->velocity * Frame;
            walking.Step(Frame, seconds);
        }
        return seconds;
    }

    const Walkways round = Walkways::Around({{0, 0, -1}, {0, 0, 9}, {20, 0, 9}, {20, 0, -1}}, {0, 2});
    Walker one;
    Walking walking;
};

}

TEST_F(CrossingTest, LooksBeforeHeCrosses)
{
    EXPECT_LT(Until([&] { return one.doing == Doing::Looks; }), 10);
    EXPECT_LT(one.position.z, 0.1f);
    const float looked = Until([&] { return IsOnRoad(); });
    EXPECT_GT(looked, Walking::Look);
    EXPECT_LT(looked, Walking::Look + 2);
    EXPECT_LT(Until([&] { return one.position.z > 8; }), 8);
}

TEST_F(CrossingTest, CrossesAfterALongWaitToo)
{
    walking.player = {{0, 0, 4}, {}, 0, Right};
    Until([] { return false; }, 20);
    EXPECT_FALSE(IsOnRoad()) << "through the car";
    walking.player.reset();
    EXPECT_LT(Until([&] { return one.position.z > 8; }), 12);
}

TEST_F(CrossingTest, LetsTheCarPassThatCantStop)
{
    struct Case
    {
        float from, speed;
        bool lets; // pass first
    };
    // By the time that the walker has come to the kerb and looked, 9 seconds later.
    for (const auto& [from, speed, lets] :
         {Case{-130, 12, true}, Case{-200, 12, false}, Case{-6, 0, false}, Case{-50, 0, false}, Case{60, 12, false}})
    {
        one.Enter(round, 3, false, 10);
        walking.player = {{from, 0, 2}, {speed, 0, 0}, 0, Right};
        Until([&] { return IsOnRoad(); });
        EXPECT_EQ(walking.player->position.x > 0 && from < 0, lets) << "from " << from;
        bool jumped = false;
        Until([&] { return (jumped |= one.doing == Doing::JumpsBack) || one.position.z > 8; }, 3);
        EXPECT_FALSE(jumped) << "from " << from;
    }
}

TEST_F(CrossingTest, LetsTheCarPassThatMayTurnIn)
{
    Walkways unmarked = round;
    for (auto& way : unmarked.ways) way.hasStripes = false;
    one.Enter(unmarked, 3, false, 10);
    walking.player = {{-10, 0, -100}, {0, 0, 8}, 0, Forward}; // along the other street of the corner
    Until([&] { return IsOnRoad(); });
    EXPECT_GT(walking.player->position.z, -4);
}

TEST_F(CrossingTest, GetsOutOfTheWayOfACarThatComesTooNear)
{
    Until([&] { return one.position.z > 1.5f; });
    walking.player = {{-9, 0, 2.5f}, {9, 0, 0}, 0, Right}; // its side is where the walker goes
    float nearest = 100;
    bool jumped = false;
    Until([&] {
        jumped |= one.doing == Doing::JumpsBack;
        const Vector3 apart = one.position - walking.player->position;
        if (std::abs(apart.x) < 2.3f) nearest = std::min(nearest, std::abs(apart.z));
        return walking.player->position.x > 5;
    });
    EXPECT_TRUE(jumped);
    EXPECT_GT(nearest, 1) << "it would have hit him";
    EXPECT_LT(Until([&] { return one.position.z > 8; }), 12) << "then he goes on";

    // Nearly over, the walker hurries on.
    one.Enter(round, 0, false, 5);
    one.mayCross = true;
    one.speed = one.pace;
    walking.player = {{-10, 0, 4}, {9, 0, 0}, 0, Right};
    jumped = false;
    EXPECT_LT(Until([&] { return (jumped |= one.doing == Doing::JumpsBack) || one.position.z > 8; }), 2.4f);
    EXPECT_FALSE(jumped);
}

TEST_F(CrossingTest, SeesHowLongABusIs)
{
    constexpr float Front = 6, Side = 1.25f; // metres
    Until([&] { return one.position.z > 1.5f; });
    walking.player = {{-13, 0, 2.85f}, {9, 0, 0}, 0, Right, Front, Side};
    float nearest = 100;
    Until([&] {
        const Vector3 apart = one.position - walking.player->position;
        if (std::abs(apart.x) < Front) nearest = std::min(nearest, std::abs(apart.z));
        return walking.player->position.x > 8;
    });
    EXPECT_GT(nearest, Side + 0.1f) << "it would have hit him";
}

TEST_F(CrossingTest, WaitsUntilABridgeIsDownAgain)
{
    bool isUp = true;
    walking.isClosed = [&](Vector3 place) { return isUp && place.x > 6 && place.x < 14; };
    one.Enter(round, 1, false, 0);
    EXPECT_GE(Until([&] { return one.position.x > 6; }, 30), 30);
    EXPECT_GT(one.position.x, 4) << "turned back";
    isUp = false;
    EXPECT_LT(Until([&] { return one.position.x > 14; }), 12);

    isUp = true;
    for (const float from : {7.5f, 12.5f})
    {
        one.Enter(round, 1, false, from);
        EXPECT_LT(Until([&] { return !walking.isClosed(one.position); }), 3) << "off it from " << from;
        EXPECT_EQ(one.position.x < 10, from < 10) << "by the nearer end";
    }
}

// As the game does at the beginning and after each ride.
TEST_F(CrossingTest, MindsNoCarThatIsSetDown)
{
    one.Enter(round, 1, false, 2);
    for (int i = 0; i < 200; ++i)
    {
        walking.player = {one.position + Vector3(1.5f, 0, 0), {0, i < 20 ? -4.0f : 0, 0}, 0, Forward};
        walking.Step(0.02f, i * 0.02);
        ASSERT_NE(one.doing, Doing::JumpsBack);
    }
    walking.player.reset();
    const Vector3 place = one.position;
    Until([] { return false; }, 3);
    EXPECT_GT(glm::distance(one.position, place), 2);
}

// Into a car park, as learners do, some of whom halt on the pavement: whenever somebody comes along, no walker walks into its side.
TEST_F(CrossingTest, LetsACarTurnOverThePavement)
{
    constexpr float Radius = 6, Halt = 4, Frame = 0.02f; // metres, seconds
    struct Turn
    {
        float speed;
        bool halts;
    };
    for (const auto& [most, halts] : {Turn{1.4f, false}, Turn{1.4f, true}, Turn{4, false}})
        for (int i = 0; i < 60; ++i)
        {
            const bool comesTowards = i % 2;
            one.Enter(round, 1, comesTowards, 1 + 0.25f * static_cast<float>(i)); // the pavement at z = 9
            // Round a bend to the left from along the street, then straight on, over the pavement.
            float angle = -1.6f, straight = 0, halted = 0, nearest = 100;
            const auto drive = [&] {
                const float speed = halts && straight > 1 && (halted += Frame) < Halt ? 0 : most;
                angle = std::min(angle + speed / Radius * Frame, 0.0f);
                if (angle == 0) straight += speed * Frame;
                const Vector3 ahead{-std::sin(angle), 0, std::cos(angle)};
                const Vector3 place{10 - Radius * (1 - std::cos(angle)), 0, 5 + Radius * std::sin(angle) + straight};
                walking.player = {place, ahead * speed, angle < 0 ? -speed / Radius : 0, ahead};
                const Vector3 to = one.position - place;
                const Vector2 apart{std::abs(glm::dot(to, city::RightOf(ahead))) - 0.9f,
                                    std::abs(glm::dot(to, ahead)) - 2.3f};
                nearest = std::min(nearest, glm::length(glm::max(apart, Vector2(0))));
                return straight > 9;
            };
            Until(drive);
            EXPECT_GT(nearest, 0.3f) << "at " << most << " m/s, the person " << i;
            walking.player.reset();
            EXPECT_LT(Until([&] { return one.speed > 1; }), 4) << "then he walks on";
        }
}

// With its wheels over the kerb, as learners cut corners, where somebody is about to wait.
TEST_F(CrossingTest, StaysBehindACarThatCutsTheCorner)
{
    for (int i = 0; i < 40; ++i)
    {
        one.Enter(round, 3, false, 12 + 0.2f * static_cast<float>(i));
        walking.player = {{-12, 0, 0}, {5, 0, 0}, 0, Right};
        float nearest = 100;
        Until([&] {
            const Vector3 to = one.position - walking.player->position;
            const Vector2 apart{std::abs(to.x) - 2.3f, std::abs(to.z) - 0.9f};
            nearest = std::min(nearest, glm::length(glm::max(apart, Vector2(0))));
            return walking.player->position.x > 5;
        });
        EXPECT_GT(nearest, 0.28f) << "the person " << i;
    }
}

// Whoever stands or walks right at the car, which hides him from the driver, gets out of its way as it sets off.
TEST_F(CrossingTest, IsNotRunOverByACarThatSetsOff)
{
    constexpr float Frame = 0.02f, Push = 2.5f, Most = 4; // seconds, metres per second squared, metres per second
    for (const float way : {1.0f, -1.0f})                 // forwards, in reverse
        for (int i = 0; i < 80; ++i)
        {
            const bool crosses = i % 2;
            one.Enter(round, crosses ? 0 : 1, false, 5);
            if (crosses) one.mayCross = true, one.speed = one.pace;
            const Vector3 to = AngleAxis(4.5f * static_cast<float>(i), Up) * Forward;
            const float apart = std::min(1.4f / std::abs(to.x), 2.8f / std::abs(to.z));
            walking.player = {one.position - to * apart};
            float speed = 0;
            const auto drive = [&] {
                speed = std::min(speed + Push * Frame, Most);
                walking.player->velocity = Forward * (speed * way);
                const Vector3 from = one.position - walking.player->position;
                const bool isTouched = std::abs(from.x) < 1.2f && std::abs(from.z) < 2.6f;
                return isTouched && walking.IsRunOver(one);
            };
            EXPECT_GE(Until(drive, 4), 4) << "the person " << i << ", at " << speed * way << " m/s";
        }
}

TEST_F(CrossingTest, PeopleOnOneWayKeepApart)
{
    const Walkways street = Walkways::Around({{0, 0, 0}, {0, 0, 60}}, {});
    std::vector<Walker> people(14);
    for (size_t i = 0; i < people.size(); ++i)
    {
        people[i].pace = 1 + 0.06f * static_cast<float>(i % 7);
        people[i].chance = static_cast<uint32_t>(i);
        people[i].Enter(street, static_cast<int>(i % 2), i % 2 != 0 && i % 3 == 0, 4.0f * static_cast<float>(i));
    }
    walking.walkers.clear();
    for (Walker& each : people) walking.walkers.push_back(&each);
    int touches = 0, steps = 0;
    float stood = 0;
    Until(
        [&] {
            ++steps;
            for (const Walker& a : people)
            {
                stood = std::max(stood, a.waited);
                for (const Walker& b : people) touches += &a < &b && glm::distance(a.position, b.position) < 0.35f;
            }
            return false;
        },
        120);
    EXPECT_LT(touches, steps / 50);
    EXPECT_LT(stood, 3);
}

// ---- In the town

namespace
{

class TownPeopleTest : public EngineTest
{
protected:
    static constexpr int Looks = 18; // as many as the game has

    TownPeopleTest()
    {
        auto& city = town.Add<city::City>();
        city.map = resources::Load<city::CityMap>("City/Town");
        town.SetActive(true);
    }

    static Object& Inactive(const char* name)
    {
        Object& object = CreateObject(name);
        object.SetActive(false);
        return object;
    }
    Object& town = Inactive("Town");
};

}

// Five minutes of two hundred people among cars: on pavements and crossings only, at green only; nobody stands for good, and
// nobody is hit.
TEST_F(TownPeopleTest, KeepToTheirWaysAndGetOn)
{
    Frames(1);
    const auto* roads = city::RoadGraph::Current();
    ASSERT_TRUE(roads);
    const Walkways ways = Walkways::Of(*roads);
    std::vector<Walker> people(200);
    Walking walking;
    for (int i = 0; i < std::ssize(people); ++i)
    {
        people[i].chance = static_cast<uint32_t>(i);
        const int way = i * 37 % static_cast<int>(ways.ways.size());
        people[i].Enter(ways, way, i % 2, ways.ways[way].IsOverRoad() ? 0 : ways.ways[way].line.Length() / 3);
        walking.walkers.push_back(&people[i]);
    }
    std::vector<char> wasOnRoad(people.size());
    std::vector<float> walked(people.size());
    int crossed = 0;
    traffic::Drivers drivers(*roads, 3);
    drivers.crossings = &traffic::CrossingsInUse();
    for (int i = 0; i < 400; ++i) drivers.Add({}, {i * 131 % static_cast<int>(roads->lanes.size()), 6});
    for (float now = 0; now < 300; now += 0.1f)
    {
        drivers.Step(now);
        std::vector<Vector3> before;
        for (const Walker& one : people) before.push_back(one.position);
        walking.Step(0.1f, now);
        for (size_t i = 0; i < people.size(); ++i)
        {
            const Walker& one = people[i];
            const auto where =
                fmt::format("{} at {:.1f},{:.1f} after {:.0f} s", i, one.position.x, one.position.z, now);
            walked[i] += glm::distance(before[i], one.position);
            ASSERT_LT(one.waited, 101) << where;
            const traffic::Walkway& way = one.Way();
            ASSERT_LT(way.line.NearestTo(one.position).apart, 1.4f) << where;
            const city::LanePlace lane = roads->NearestLane(one.position, Vector3(0), 8);
            const bool isOnLane = lane && roads->lanes[lane.lane].junction == city::None &&
                                  lane.apart < roads->lanes[lane.lane].width / 2 - 0.4f &&
                                  std::abs(roads->PositionOf(lane).y - one.position.y) < 2;
            const float along = way.line.NearestTo(one.position).distance;
            const bool isOnRoad = along > way.kerb + 0.1f && along < way.farKerb - 0.1f;
            ASSERT_TRUE(isOnRoad || !isOnLane) << where;
            if (isOnRoad && !wasOnRoad[i])
            {
                ++crossed;
                ASSERT_TRUE(way.signal == city::None ||
                            roads->SignalAt(way.junction, way.signal, now) == city::Signal::Green)
                    << where;
            }
            wasOnRoad[i] = isOnRoad;
            for (int car = 0; isOnRoad && car < std::ssize(drivers.cars); ++car)
            {
                const auto place = drivers.PlaceOf(car);
                const Vector3 from = glm::inverse(place.rotation) * (one.position - place.position);
                EXPECT_FALSE(drivers.cars[car].speed > 1 && std::abs(from.x) < 1 && std::abs(from.z) < 2.2f)
                    << "a car hits " << where;
            }
        }
    }
    EXPECT_GT(crossed, 200);
    EXPECT_GT(*std::ranges::min_element(walked), 60) << "somebody hardly got anywhere";
}

// An hour with two hundred cars and as many people around a player who parks, blocks and crashes. Nobody hits the car while it
// stands, and nobody stands for longer than two cycles of a light, but where it leaves them no way.
TEST_F(TownPeopleTest, AndDriversGetPastAnAwkwardPlayer)
{
    constexpr float TwoCycles = 80; // seconds
    Frames(1);
    traffic::Drivers drivers(*city::RoadGraph::Current(), 3);
    drivers.crossings = &traffic::CrossingsInUse();
    Fill(drivers, 200);
    AwkwardPlayer player(drivers);
    traffic::Bustle bustle(Walkways::Of(*city::RoadGraph::Current()), 1);
    std::vector<Walker> people(200);
    for (Walker& one : people) one.looks = static_cast<int>(bustle.people.size()) % Looks, bustle.Add(one);
    Walking walking;
    walking.walkers = bustle.people;
    Vector3 place{0};
    int late = 0;
    for (float now = 0; now < 3600; now += traffic::Drivers::Tick)
    {
        player.Step();
        walking.player.reset();
        if (const traffic::Guest* guest = drivers.Player())
            place = guest->position, walking.player = {place, guest->way * guest->speed, 0, guest->way};
        bustle.Follow(place, traffic::Drivers::Tick);
        walking.Step(traffic::Drivers::Tick, now);
        drivers.Step(now);
        for (int i = 0; i < std::ssize(drivers.cars); ++i)
            if (const float stood = drivers.cars[i].stood; stood > TwoCycles && stood <= TwoCycles + drivers.Tick)
                late += !player.HasHeldUp(i);
    }
    EXPECT_EQ(late, 0);
    EXPECT_EQ(player.rammed, 0);
}

// An hour of traffic as dense as in a lesson: each car that comes to a junction is soon through it, on whichever way.
TEST_F(TownPeopleTest, LetNobodyWaitForLongAtAnyJunction)
{
    Frames(1);
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    traffic::Drivers drivers(roads, 3);
    drivers.crossings = &traffic::CrossingsInUse();
    Fill(drivers, 250);
    traffic::Bustle bustle(Walkways::Of(roads), 3);
    std::vector<Walker> people(200);
    for (Walker& one : people) one.looks = static_cast<int>(bustle.people.size()) % Looks, bustle.Add(one);
    Walking walking;
    walking.walkers = bustle.people;
    struct Wait
    {
        int cars = 0;
        float seconds = 0;
    };
    std::map<int, Wait> waits; // by the way through the junction
    std::vector<int> lastWays(drivers.cars.size(), city::None);
    constexpr int Hour = 36000, Stays = 2400; // steps; the people are around one car, and then around another
    for (int step = 0; step < Hour; ++step)
    {
        bustle.Follow(drivers.PlaceOf(step / Stays).position, traffic::Drivers::Tick);
        walking.Step(traffic::Drivers::Tick, step * traffic::Drivers::Tick);
        drivers.Step(step * traffic::Drivers::Tick);
        for (size_t i = 0; i < lastWays.size(); ++i)
        {
            const traffic::Driver& one = drivers.cars[i];
            const int way = roads.lanes[one.lane].junction != city::None ? one.lane : one.next[0];
            if (way == city::None) continue;
            if (std::exchange(lastWays[i], way) != way) ++waits[way].cars;
            if (one.speed < 0.5f) waits[way].seconds += traffic::Drivers::Tick;
        }
    }
    constexpr float Longest = 45; // seconds, on average: a round of the lights
    for (const auto& [way, wait] : waits)
        EXPECT_LT(wait.seconds / static_cast<float>(std::max(wait.cars, 20)), Longest)
            << "at " << roads.lanes[way].line.At(0).x << "," << roads.lanes[way].line.At(0).z << " to "
            << roads.streets[roads.lanes[way].street];
}

TEST_F(TownPeopleTest, FillThePavementsAroundThePlayer)
{
    Object& eye = CreateObject("Eye");
    eye.tag = "MainCamera";
    eye.Add<Camera>();
    const auto visit = [&](Vector3 place) {
        eye.SetPosition(place);
        Frames(3);
        int near = 0;
        for (const auto* one : FindComponents<SmartPedestrian>())
            near += glm::distance(one->walker.position, place) < Crowd::Sight;
        return near;
    };
    eye.SetPosition({-140, 2, -142});
    Instantiate(*resources::Load<Object>("World/People")).Get<SmartPedestrianController>()->number = 60;
    EXPECT_GT(visit({-140, 2, -142}), 40);
    EXPECT_GT(visit({100, 2, -250}), 35);
    // They go with a car that drives on, and nobody appears before its eyes, nor vanishes.
    eye.SetRotation(LookRotation(-Right));
    const auto isSeen = [&](Vector3 place) {
        return eye.Get<Camera>()->Sees({place + Up, Vector3(0.5f)}) && glm::distance(place, eye.Position()) < 150;
    };
    std::map<const SmartPedestrian*, Vector3> last;
    for (int i = 0; i < 1000; ++i)
    {
        eye.SetPosition(eye.Position() + Vector3(-0.2f, 0, 0));
        Frames(1);
        for (const auto* one : FindComponents<SmartPedestrian>())
        {
            const Vector3 now = one->walker.position;
            const bool isElsewhere = last.contains(one) && glm::distance(last[one], now) > 1;
            ASSERT_FALSE(isElsewhere && (isSeen(now) || isSeen(last[one])));
            last[one] = now;
        }
    }
    EXPECT_GT(visit(eye.Position()), 20);
    EXPECT_LT(visit({562, 2, -412}), 30); // outside the city they would stand on each other's feet
}

// The player sees two who look the same farther apart than two who have met.
TEST_F(TownPeopleTest, DontMeetTheirTwins)
{
    Frames(1);
    traffic::Bustle bustle(Walkways::Of(*city::RoadGraph::Current()), 2);
    bustle.isSeen = [](Vector3) { return true; };
    bustle.Follow({-140, 0, -142}, 0);
    std::vector<Walker> people(200);
    for (Walker& one : people) one.looks = static_cast<int>(bustle.people.size()) % Looks, bustle.Add(one);
    Walking walking;
    walking.walkers = bustle.people;
    int together = 0, inside = 0, steps = 0;
    for (float now = 0; now < 120; now += 0.05f, ++steps)
    {
        bustle.Follow({-140, 0, -142}, 0.05f);
        walking.Step(0.05f, now);
        for (const Walker& a : people)
            for (const Walker& b : people)
            {
                const float apart = &a < &b ? glm::distance(a.position, b.position) : 100;
                together += apart < 3 && a.looks == b.looks;
                inside += apart < 0.4f;
            }
    }
    EXPECT_LT(together, steps / 5);
    EXPECT_LT(inside, steps / 20);
}

TEST_F(TownPeopleTest, MostOfThemHoldAnUmbrellaInTheRain)
{
    Object& eye = CreateObject("Eye");
    eye.tag = "MainCamera";
    eye.Add<Camera>();
    eye.SetPosition({-140, 2, -142});
    Object& rain = CreateObject("Rain");
    rain.Add<WetGround>();
    for (const bool isWet : {true, false})
    {
        rain.SetActive(isWet);
        Object& people = Instantiate(*resources::Load<Object>("World/People"));
        people.Get<SmartPedestrianController>()->number = 20;
        Frames(3);
        const size_t umbrellas = people.GetAllInChildren<Umbrella>().size();
        EXPECT_TRUE(isWet ? umbrellas > 10 : umbrellas == 0) << umbrellas;
        people.Destroy();
        Frames(1);
    }
}

// ---- Their figures

// For people to be put below it: they walk from the one place to the other and back.
static Object& GroupOnWay(Vector3 from, Vector3 to)
{
    Object& group = CreateObject("Group");
    Object& way = CreateObject("Way", &group);
    for (const Vector3& place : {from, to}) CreateObject("Point", &way).SetPosition(place);
    way.Add<WaypointsContainer>();
    return group;
}

TEST_F(EngineTest, FeetOfPedestriansDoNotSlide)
{
    Object& family = GroupOnWay(Vector3(0), Vector3(0, 0, 40));
    for (const char* name : {"Paul", "Viktor"})
    {
        Object& person = Instantiate(*resources::Load<Object>(std::string("People/") + name), &family);
        person.SetPosition({name[0] == 'P' ? 0.6f : -0.6f, 0, 2});
        person.Add<SmartPedestrian>().currentWaypoint = 1;
        Seconds(2);
        const auto points = [&] {
            std::vector<Vector3> all;
            for (const char* foot : {"Hips/LegLeft/ShinLeft/FootLeft", "Hips/LegRight/ShinRight/FootRight"})
                for (const float ahead : {-0.055f, 0.115f})
                    all.push_back(person.Find(foot)->ToWorld({0, -0.07f, ahead}));
            return all;
        };
        const Vector3 start = person.Position();
        float slid = 0;
        std::vector<Vector3> last = points();
        for (int i = 0; i < 208; ++i)
        {
            const auto carries = std::ranges::min_element(last, {}, &Vector3::y) - last.begin();
            Frames(1);
            const std::vector<Vector3> now = points();
            slid += glm::distance(now[carries], last[carries]);
            last = now;
        }
        const float walked = glm::distance(person.Position(), start);
        EXPECT_GT(walked, 3) << name;
        EXPECT_LT(slid, walked * 0.08f) << name;
    }
}

// Hitting somebody ends the drive. The walker is back once the car has gone.
TEST_F(EngineTest, WhoeverWasHitComesBack)
{
    KRVGameConstants::gameMode = GameMode::Night; // the first lessons of the campus spare the car
    auto& level = CreateObject("Level").Add<RunningLevel>();
    CreateObject("Hud").Add<WrittenHud>();
    Object& car = CreateObject("Car");
    car.Add<RigidBody>().useGravity = false;
    car.Add<BoxCollider>().center = {0, 1, 0};
    level.myCar = car.Add<VehicleControl>();
    level.myCar->carSetting.hitGround.emplace_back();
    car.Add<CustomPlayerController>();
    level.currentGameState = AllGameStates::INGAME;
    level.currentDamage = level.maxDamage = 3;
    car.SetPosition({0, 0, -30});

    Object& group = GroupOnWay(Vector3(-5, 0, 0), Vector3(5, 0, 0));
    Object& person = Instantiate(*resources::Load<Object>("People/Max"), &group);
    person.SetPosition({-4, 0, 0});
    auto& pedestrian = person.Add<SmartPedestrian>();
    pedestrian.SetEnabled(false);
    Seconds(1);
    EXPECT_EQ(person.Position(), Vector3(-4, 0, 0));
    pedestrian.SetOff();
    Seconds(1);
    EXPECT_LT(glm::distance(person.Position(), {-4, 0, 0}), 1.5f);
    EXPECT_EQ(level.currentDamage, 3);
    car.SetPosition(person.Position() + person.Forward());
    Seconds(1.5f);
    EXPECT_EQ(level.currentDamage, 3) << "he has walked into a car that stands";
    for (int i = 0; i < 2; ++i) // now one comes towards him, and then too fast to stop
    {
        car.SetPosition(person.Position() - Forward * 10.0f);
        car.Get<RigidBody>()->SetVelocity({0, 0, 0.5f});
        Seconds(i == 0 ? 1 : 0);
    }
    car.Get<RigidBody>()->SetVelocity({0, 0, 30});
    Seconds(0.6f);
    car.Get<RigidBody>()->SetVelocity({});
    EXPECT_FALSE(person.IsActive());
    EXPECT_TRUE(KRVGameConstants::driveResult.gameOverByPedestrian);
    EXPECT_EQ(level.currentGameState, AllGameStates::GAMELOSE);
    Seconds(6);
    EXPECT_FALSE(person.IsActive()) << "the car is still there";
    car.SetPosition({0, 0, -60});
    Seconds(1);
    EXPECT_TRUE(person.IsActive());
    const Vector3 back = person.Position();
    Seconds(3);
    EXPECT_GT(glm::distance(back, person.Position()), 1) << "and walks on";
}

TEST_F(EngineTest, SomebodyComesOutOfAHouse)
{
    Object& group = GroupOnWay(Vector3(0), Vector3(0, 0, 20));
    Object& eye = CreateObject("Eye");
    eye.tag = "MainCamera";
    eye.Add<Camera>();
    Object& house = CreateObject("House");
    house.SetPosition({7, 0, 5});
    house.Add<BoxCollider>().size = Vector3(8);
    Object& person = Instantiate(*resources::Load<Object>("People/Emma"), &group);
    auto& walker = person.Add<SmartPedestrian>().walker;
    Frames(2);
    walker.side = 0.3f;
    walker.position = {3.4f, 0, 5};
    walker.ahead = -Right;
    Seconds(6);
    EXPECT_LT(std::abs(person.Position().x), 1);
}

TEST_F(EngineTest, PedestriansWalkAroundWhatStandsInTheirWay)
{
    Object& group = GroupOnWay(Vector3(0), Vector3(0, 0, 20));
    Object& eye = CreateObject("Eye");
    eye.tag = "MainCamera";
    eye.Add<Camera>();
    for (const auto& [aside, away] : {std::pair(-0.5f, 0), {0.0f, 0}, {0.5f, 0}, {0.0f, 60}})
    {
        eye.SetPosition({0, 0, -away});
        Object& bench = CreateObject("Bench");
        bench.SetPosition({aside, 0.4f, 10});
        auto& box = bench.Add<BoxCollider>();
        box.size = Vector3(0.6f, 0.8f, 1.6f);
        Object& person = Instantiate(*resources::Load<Object>("People/Emma"), &group);
        person.SetPosition({0.2f, 0, 1});
        person.Add<SmartPedestrian>().currentWaypoint = 1;
        float nearest = 10, seconds = 0;
        for (; person.Position().z < 13 && seconds < 20; seconds += FrameTime)
        {
            Frames(1);
            nearest = std::min(
                nearest, glm::distance(box.ClosestPoint(person.Position()) * Vector3(1, 0, 1), person.Position()));
        }
        EXPECT_LT(seconds, 14) << aside << " beside it, seen from " << away;
        EXPECT_GT(nearest, 0.12f) << aside << " beside it, seen from " << away;
        Destroy(&bench);
        Destroy(&person);
        Frames(1);
    }
}

// Others may have pushed somebody into it, or it stood there first.
TEST_F(EngineTest, NobodyStandsInAMailBoxOrASign)
{
    Object& group = GroupOnWay(Vector3(0), Vector3(0, 0, 20));
    Object& eye = CreateObject("Eye");
    eye.tag = "MainCamera";
    eye.Add<Camera>();
    for (const char* thing : {"Props/MailBox", "Props/Sign"})
    {
        const Ref<Object> post = &Instantiate(*resources::Load<Object>(thing), {0.2f, 0, 3}, Quaternion(1, 0, 0, 0));
        Object& person = Instantiate(*resources::Load<Object>("People/Emma"), &group);
        person.SetPosition({0.2f, 0, 3});
        person.Add<SmartPedestrian>().currentWaypoint = 1;
        Frames(3);
        float nearest = 10, seconds = 0;
        for (; person.Position().z < 6 && seconds < 15; seconds += FrameTime)
        {
            Frames(1);
            const Vector3 edge = post->Get<BoxCollider>()->ClosestPoint(person.Position());
            nearest = std::min(nearest, glm::distance(edge * Vector3(1, 0, 1), person.Position() * Vector3(1, 0, 1)));
        }
        EXPECT_LT(seconds, 10) << thing;
        EXPECT_GT(nearest, 0.2f) << thing;
        Destroy(&*post);
        Destroy(&person);
        Frames(1);
    }
}

// One stands, one walks towards them, and one the same way more slowly.
TEST_F(EngineTest, PedestriansMakeRoomForAPassengerWhoHasGotOut)
{
    Object& group = GroupOnWay(Vector3(0), Vector3(0, 0, 30));
    for (const float speed : {0.0f, -1.3f, 0.6f})
    {
        Object& passenger = Instantiate(*resources::Load<Object>("People/Customer"));
        Object& figure = passenger.Get<MainCharacter>()->CharacterToggleMesh->Owner();
        figure.Get<Animator>()->SetEnabled(false);
        figure.SetPosition({0.3f, 0, speed < 0 ? 16 : 7});
        Object& person = Instantiate(*resources::Load<Object>("People/Emma"), &group);
        person.SetPosition({0.3f, 0, 1});
        person.Add<SmartPedestrian>().currentWaypoint = 1;
        float nearest = 10, seconds = 0;
        for (; person.Position().z < 20 && seconds < 30; seconds += FrameTime)
        {
            figure.SetPosition(figure.Position() + Vector3(0, 0, speed * FrameTime));
            Frames(1);
            nearest = std::min(nearest, glm::distance(figure.Position(), person.Position()));
        }
        EXPECT_LT(seconds, 25) << speed;
        EXPECT_GT(nearest, 0.35f) << speed;
        Destroy(&passenger);
        Destroy(&person);
        Frames(1);
    }
}
