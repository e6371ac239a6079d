// Every level of the career that is driven in the city: its scene comes without a complaint, it begins on a lane, and a way
// leads from there by all of its goals; the place to park is free. Where a street of the city has gone,
// tools/levels/make_levels.py makes new ones.

#include "city/on_road.h"
#include "city/road_graph.h"
#include "engine/core/scene.h"
#include "engine/physics/physics.h"
#include "garage/catalogue/all_cars_container.h"
#include "guidance/dynamic_arrow_manager.h"
#include "guidance/dynamic_arrow_view.h"
#include "guidance/people_ahead.h"
#include "guidance/route_line.h"
#include "play/level/game_play_manager.h"
#include "rules/scenery/on_the_way.h"
#include "support/engine_test.h"
#include "vehicle/driving/vehicle_control.h"

using city::LanePlace;

namespace
{

constexpr int Levels = 160, InOneTest = 10;

class LevelsTest : public EngineTest, public testing::WithParamInterface<int>
{
protected:
    // One city for all of them: it takes the longest to come.
    void SetUp() override
    {
        scenes::Load("Roadsign_City_Common");
        Frames(2);
        KeepAcrossScenes(*FindObject("City"));
        roads = city::RoadGraph::Current();
    }

    // Where the lane of a car is that stands here and points that way.
    LanePlace LaneAt(const Object& spot, Vector3 way) const
    {
        const LanePlace place = roads->NearestLane(spot.Position(), way, 5);
        return place && place.apart < 0.5f && glm::dot(roads->WayOf(place), way) > 0.98f ? place : LanePlace{};
    }

    void ExpectRoomIn(const MainParker& bay) const
    {
        constexpr float Width = 0.9f; // half of it
        for (const float along : {-1.7f, 0.0f, 1.7f})
            for (const Collider* found : physics::OverlapSphere(bay.Owner().ToWorld({along, 1, 0}), Width))
                if (!found->isTrigger && !found->Owner().HasTag("street"))
                    ADD_FAILURE() << found->Owner().Path() << " stands in the bay";
        constexpr float Near = 4; // metres
        for (const city::Bay& other : roads->bays)
            EXPECT_FALSE(other.isKeptFree && glm::distance(other.position, bay.Owner().Position()) < Near)
                << "the bus stops there, say";
    }

    void ExpectWayThrough(const GamePlayManager& level) const
    {
        const Object& start = *AllCarsContainer::Instance()->allCars.at(0);
        LanePlace here = LaneAt(start, start.Forward());
        EXPECT_TRUE(here) << "it does not begin on a lane, looking along it";
        ASSERT_FALSE(level.allParkings.empty());
        for (const auto& goal : level.allParkings)
        {
            const Object& spot = goal->Owner();
            const float reach = goal->IsTight() ? 40 : 6; // car parks lie behind a street
            const bool isInLane = goal->_checkpoint && spot.Get<OnRoad>();
            const Vector3 way = goal->_checkpoint ? spot.Forward() : spot.Right();
            const LanePlace next = isInLane ? LaneAt(spot, way) : roads->NearestLane(spot.Position(), way, reach);
            EXPECT_TRUE(next) << spot.name << " is on no lane";
            EXPECT_TRUE(here && roads->FindRoute(here, next)) << "no way leads to " << spot.name;
            here = next;
        }
        if (!level.allParkings.back()->_checkpoint) ExpectRoomIn(*level.allParkings.back());
    }

    // They would lead the player on where he has to stop, or to back up.
    void ExpectNoCoinsBehindTheGoal(const GamePlayManager& level) const
    {
        constexpr float Far = 60, Beside = 3; // metres
        LanePlace end;
        for (const auto& goal : level.allParkings)
        {
            const Vector3 way = goal->_checkpoint ? goal->Owner().Forward() : goal->Owner().Right();
            const LanePlace place = roads->NearestLane(goal->Owner().Position(), way);
            if (place.lane != end.lane || place.distance > end.distance) end = place;
        }
        for (const ShownFromBehind* row : FindComponents<ShownFromBehind>())
            for (const Object* coin : row->Owner().Find("Coins")->Children())
                for (float along = Beside; along < Far; along += Beside)
                    if (glm::distance(coin->Position(), roads->PositionOf(roads->Ahead(end, along))) < Beside)
                        ADD_FAILURE() << coin->Path() << " lies " << along << " m behind the goal";
    }

    const city::RoadGraph* roads = nullptr;
};

}

TEST_P(LevelsTest, LeadFromALaneToAFreePlaceToPark)
{
    for (int number = std::max(GetParam(), 2); number < GetParam() + InOneTest; ++number)
    {
        SCOPED_TRACE(fmt::format("Level_{}", number));
        log::Capture log;
        scenes::Load(fmt::format("Level_{}", number));
        Seconds(2);
        const auto level = GamePlayManager::Instance();
        ASSERT_TRUE(level);
        ExpectWayThrough(*level);
        ExpectNoCoinsBehindTheGoal(*level);
        ASSERT_TRUE(level->myCar);
        EXPECT_GT(level->myCar->Owner().Up().y, 0.98f) << "the car does not stand on its wheels";
        for (const log::Capture::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
    }
}

// Also to whoever only looks at the map.
TEST_P(LevelsTest, ShowWhereToTurnBehindAFlagBeforeTheCarIsThere)
{
    constexpr float Early = 50, Least = 15, Far = 60, Sharp = 40; // metres, and degrees
    Object& car = CreateObject("Pupil");
    KeepAcrossScenes(car);
    const auto lead = [&](Vector3 from, Vector3 way, Object& goal, const Object* next) {
        car.SetPosition(from);
        car.SetRotation(LookRotation(way));
        DynamicArrowManager::Lead(car, goal, false, next);
        Seconds(1.8f); // the arrows grow
        std::vector<city::Curve> lines;
        for (const DynamicArrowView* view : FindComponents<DynamicArrowView>())
            lines.emplace_back(view->arrowRenderer->points);
        return lines;
    };
    for (int number = std::max(GetParam(), 2); number < GetParam() + InOneTest; ++number)
    {
        scenes::Load(fmt::format("Level_{}", number));
        Seconds(0.2f);
        if (scenes::IsLoaded("Peds")) scenes::Unload("Peds"); // the arrows end before people
        Frames(2);
        people_ahead::places.clear();
        const auto& goals = GamePlayManager::Instance()->allParkings;
        const Object& start = *AllCarsContainer::Instance()->allCars.at(0);
        LanePlace here = roads->NearestLane(start.Position(), start.Forward());
        for (size_t i = 0; i + 1 < goals.size(); ++i)
        {
            Object &flag = goals[i]->Owner(), &next = goals[i + 1]->Owner();
            const LanePlace before = std::exchange(here, roads->NearestLane(flag.Position(), flag.Forward()));
            const city::Curve way(
                LineOf(*roads, roads->FindRoute(before, here).value(), before, here, flag.Position()));
            if (!goals[i]->IsDrivenThrough()) continue;
            const city::Curve wayOn = lead(flag.Position(), flag.Forward(), next, nullptr).at(0);
            const float far = std::min(Far, wayOn.Length());
            float turn = 0;
            while (turn < far && Angle(wayOn.WayAt(turn), flag.Forward()) < Sharp) ++turn;
            if (turn >= far) continue;
            const Vector3 behind = wayOn.At(turn + 5);
            const float from = std::max(way.Length() - std::max(Early - turn, Least), 0.0f);
            for (const city::Curve& line : lead(way.At(from), way.WayAt(from), flag, &next))
                EXPECT_LT(line.NearestTo(behind).apart, 4) << "Level_" << number << ", behind " << flag.name;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Career, LevelsTest, testing::Range(1, Levels, InOneTest));
