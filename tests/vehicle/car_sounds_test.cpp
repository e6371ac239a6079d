// What is heard of a car beside its engine's loops.

#include "core/open_screens.h"
#include "engine/audio/audio.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/light.h"
#include "framework/game/game_manager.h"
#include "support/running_level.h"
#include "vehicle/drive/drop_point.h"
#include "vehicle/driving/crash_sounds.h"
#include "vehicle/looks/cars.h"

using namespace engine;

namespace
{
class PassengersPlace : public DropPoint
{
    COMPONENT(PassengersPlace)

public:
    int refreshed = 0;
    void Refresh() override { ++refreshed; }
};
}

TEST_F(EngineTest, TheEngineIsHeardOnceItsKeyIsTurned)
{
    auto& level = CreateObject("Level").Add<RunningLevel>();
    OpenScreens::Add(GameScreen::Level, level);
    Object& ground = CreateObject("Ground");
    ground.Add<BoxCollider>().size = Vector3(50, 1, 50);
    ground.SetPosition({0, -0.5f, 0});
    Object& car = Instantiate(*resources::Load<Object>("Cars/Truck"));
    const auto& idle = *car.Find("Engine/Idle")->Get<AudioSource>();
    Seconds(1);
    EXPECT_EQ(idle.volume, 0);
    level.engineStarted = true;
    Seconds(1);
    EXPECT_GT(idle.volume, 0.2f);

    // A lorry sounds like one.
    auto& rig = *car.Get<Cars>();
    Cars::honkAudio = resources::Load<Sound>("Sounds/Horn");
    rig.Honk();
    EXPECT_EQ(rig.honk->clip->path, "Sounds/HornTruck");
}

TEST_F(EngineTest, AnEngineIsHeardToRiseInEachGearAndToFallWithTheNext)
{
    constexpr float Settled = 0.4f; // seconds after a change of gear
    Object& ground = CreateObject("Ground");
    ground.Add<BoxCollider>().size = Vector3(10000, 1, 10000);
    ground.SetPosition({0, -0.5f, 0});
    struct Heard
    {
        std::string name;
        VehicleControl* car;
        int gear = 1;
        float since = 0, pitch = 1, before = 1, lowest = 1; // of this gear; `before` is the end of the last one
    };
    std::vector<Heard> all;
    for (const char* name : {"ts_suv_002", "sq_hbk_001", "hm_bus_006", "kv_trk_016_m", "ts_spt_013", "cg_911_001_A"})
    {
        Object& car = Instantiate(*resources::Load<Object>(std::string("CarsPrefab/") + name),
                                  {6 * static_cast<float>(all.size()), 0, 0}, Vector3(0));
        all.push_back({name, car.Get<VehicleControl>()});
        all.back().car->CarAccelForward(1);
    }
    for (float time = 0; time < 32; time += FrameTime)
    {
        Frames(1);
        for (Heard& one : all)
        {
            const float pitch = one.car->carSounds.HighEngine->pitch;
            EXPECT_NEAR(pitch, one.pitch, 0.15f) << one.name << " jumps at " << one.car->speed;
            if (one.car->currentGear != one.gear)
            {
                EXPECT_GT(one.pitch, one.lowest + 0.03f) << one.name << " hums in gear " << one.gear;
                one.before = one.lowest = one.pitch;
                one.gear = one.car->currentGear;
                one.since = 0;
            }
            one.since += FrameTime;
            one.lowest = std::min(one.lowest, pitch);
            one.pitch = pitch;
            if (one.gear > 1 && std::abs(one.since - Settled) < FrameTime / 2)
                EXPECT_LT(pitch, one.before * 0.9f) << one.name << " changes into gear " << one.gear << " unheard";
        }
    }
    for (const Heard& one : all) EXPECT_LT(one.pitch, 2.85f) << one.name << " whines at its top speed";
}

TEST_F(EngineTest, BirdsSingByDayAndTheRoadIsHeardAtSpeed)
{
    auto& level = CreateObject("Level").Add<RunningLevel>();
    Object& car = CreateObject("Car");
    car.Add<VehicleControl>().SetEnabled(false);
    level.myCar = car.Get<VehicleControl>();
    auto& day = CreateObject("Day").Add<Daylight>();
    Object& camera = Instantiate(*resources::Load<Object>("World/DriverCamera"));
    auto heard = [&](const char* name) { return camera.Find(name)->Get<AudioSource>()->volume > 0.1f; };
    Frames(2);
    EXPECT_TRUE(heard("Birds"));
    EXPECT_FALSE(heard("Crickets") || heard("Road") || heard("Town"));
    day.hour = 23;
    level.myCar->speed = 50;
    Frames(1);
    EXPECT_TRUE(heard("Crickets") && heard("Road"));
    EXPECT_FALSE(heard("Birds") || heard("Wind"));
}

TEST_F(EngineTest, NobodyWaitsWhereTheLastPassengerGotOutBeforeTheCarHasGone)
{
    Object& car = Instantiate(*resources::Load<Object>("Cars/Hatchback"));
    car.Get<RigidBody>()->useGravity = false;
    auto& place = CreateObject("Place").Add<PassengersPlace>();
    DropPoint::last = place;
    car.SetPosition({0, 0, 19});
    Frames(2);
    EXPECT_EQ(place.refreshed, 0);
    car.SetPosition({0, 0, 21});
    Frames(2);
    EXPECT_EQ(place.refreshed, 1);
    EXPECT_FALSE(DropPoint::last);
}
