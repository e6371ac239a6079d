// The town around a player who doesn't drive on: where the free drive begins, where "Next ride" has set the car down, in a lane, on
// a crossing, on rails. Nobody waits for good, and nobody appears from nowhere.

#include "city/road_graph.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "freedrive/places/free_drive_point_manager.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "play/level/game_play_manager.h"
#include "support/sample.h"
#include "support/started_level.h"
#include "traffic/awkward_places.h"
#include "traffic/driving/city_drivers.h"
#include "traffic/people/smart_pedestrian.h"
#include "vehicle/driving/vehicle_control.h"

#include <map>
#include <ranges>

using namespace engine;

namespace
{

constexpr awkward::Kind ByHand[] = {awkward::InLane, awkward::AgainstTraffic, awkward::OnStripes, awkward::OnRails,
                                    awkward::InJunction};
constexpr int Each = 5, Moments = 2;                    // places of a kind; moments of the traffic for each place
constexpr int Places = (2 + std::ssize(ByHand)) * Each; // where the drive begins, after a ride, and those

class AwkwardStand : public StartedLevel, public testing::WithParamInterface<int>
{
protected:
    const city::RoadGraph& Roads() const { return *city::RoadGraph::Current(); }
    VehicleControl& Car() const { return *GamePlayManager::Instance()->myCar; }

    // As the game does after "Next ride": a little above the ground.
    void SetDown(Vector3 place, Quaternion turn)
    {
        auto& body = *Car().Get<RigidBody>();
        body.SetVelocity({});
        body.SetAngularVelocity({});
        Car().Owner().SetPlace(place + Up * 0.2f, turn);
    }

    void Stand(int number)
    {
        const int kind = number / Each - 2, which = number % Each;
        if (kind == -1) // after a ride to there
        {
            const auto& spot = awkward::Pick(FreeDrivePointManager::Instance()->ParkingSpotList, which, Each);
            SetDown(spot->carSpawnPoint->Position(), spot->carSpawnPoint->Rotation());
        }
        if (kind < 0) return;
        const auto all = awkward::AllOf(ByHand[kind], Roads(), CityDrivers::Get().Drivers()->busStops);
        const awkward::Spot& spot = awkward::Pick(all, which, Each);
        SetDown(spot.position, LookRotation(spot.way));
    }

    // In the picture, with nothing as large as a house in front.
    static bool IsSeen(Vector3 person)
    {
        constexpr float Near = 100, House = 5; // metres
        const Camera* camera = Camera::Main();
        const Vector3 eye = camera->Owner().Position(), to = person + Up * 1.5f - eye;
        const float away = glm::length(to);
        return away < Near && camera->Sees({person + Up, Vector3(0.4f)}) &&
               std::ranges::none_of(physics::RaycastAll({eye, to / away}, away), [&](const physics::Hit& hit) {
                   return !hit.collider->Body() && glm::length(hit.collider->WorldBounds().extents) > House;
               });
    }

    void LookAtPeople(float now)
    {
        constexpr float Step = 1, Pause = 6; // metres, seconds
        for (const auto* one : FindComponents<SmartPedestrian>())
        {
            const Vector3 here = one->walker.position;
            auto [entry, isNew] = people.try_emplace(one, Seen{here, here, now});
            Seen& seen = entry->second;
            const bool isElsewhere = !isNew && !(glm::distance(seen.last, here) < Step);
            if (isElsewhere && IsSeen(here)) Note("appears", here, now);
            const bool walks = one->walker.speed > 0.3f || one->walker.doing == traffic::Walker::Doing::JumpsBack;
            if (!walks || glm::distance(seen.stood, here) > 0.5f) seen.stood = here, seen.since = now;
            if (now - seen.since > Pause) Note("walks on the spot", here, now), seen.since = now;
            seen.last = here;
        }
    }
    void LookAtCars(float now)
    {
        const traffic::Drivers& drivers = *CityDrivers::Get().Drivers();
        const float longest = awkward::LongestWait(drivers);
        const auto everybody = FindComponents<SmartPedestrian>();
        for (int i = 0; i < std::ssize(drivers.cars); ++i)
        {
            const traffic::Driver& car = drivers.cars[i];
            if (car.lane == city::None) continue;
            const auto [middle, turn, steer] = drivers.PlaceOf(i);
            if (car.stood > longest && car.stood <= longest + 1) Note("stands for good", middle, now);
            for (const auto* one : everybody)
                if (glm::distance(one->walker.position, middle) < car.form.length / 2 + 1 &&
                    IsInside(glm::inverse(turn) * (one->walker.position - middle), car.form))
                    Note("walks through a car", one->walker.position, now);
        }
    }
    static bool IsInside(Vector3 place, const traffic::CarForm& form)
    {
        return std::abs(place.x) < form.width / 2 && std::abs(place.z) < form.length / 2;
    }
    void Note(const char* what, Vector3 place, float now)
    {
        if (faults.size() < 12)
            faults.push_back(fmt::format("somebody {} at {:.0f},{:.0f} after {:.0f} s", what, place.x, place.z, now));
    }

    struct Seen
    {
        Vector3 last, stood;
        float since; // the car has been where it stands
    };
    std::map<const SmartPedestrian*, Seen> people;
    std::vector<std::string> faults;
};

}

TEST_P(AwkwardStand, HoldsUpNobodyForGood)
{
    constexpr float Minutes = 4;
    random::Seed(static_cast<uint64_t>(GetParam()));
    minimap_onBoarding = 1; // else it begins where the game explains the map
    StartLevel("Level_201", false);
    constexpr int Later = 40; // seconds
    Seconds(5 + static_cast<float>(GetParam() / Places * Later));
    Stand(GetParam() % Places);
    const Vector3 place = Car().Owner().Position();
    Seconds(1);
    for (float now = 0; now < Minutes * 60; now += FrameTime)
    {
        Frames(1);
        LookAtPeople(now);
        if (std::fmod(now, 1.0f) < FrameTime) LookAtCars(now);
    }
    std::string told;
    for (const std::string& fault : faults) told += fault + "\n";
    EXPECT_EQ(told, "") << "the player stands at " << place.x << "," << place.z;
}

INSTANTIATE_TEST_SUITE_P(Place, AwkwardStand, testing::ValuesIn(SampleOf(std::views::iota(0, Places* Moments), 30)));
