// The street and what it is built from, as authors and players find them.

#include "engine/app/script.h"
#include "engine/app/state_hash.h"
#include "engine/audio/audio.h"
#include "engine/render/light.h"
#include "engine/storage/preferences.h"
#include "engine/ui/interface.h"
#include "framework/game/game_manager.h"
#include "support/interface_test.h"
#include "support/texts.h"
#include "vehicle/driving/vehicle_control.h"

#include <set>

using namespace engine;

namespace
{

using StreetTest = InterfaceTest;

// On the car: what it has hit.
class Bumps : public Component
{
    COMPONENT(Bumps)

public:
    std::string hit;

private:
    void OnCollisionEnter(const Collision& collision) override { hit += collision.other->Owner().Path() + " "; }
};

}

TEST_F(StreetTest, EveryPieceLoadsWithoutComplaint)
{
    log::Capture log;
    for (const char* folder : {"Buildings", "Cars", "People", "Plants", "Plots", "Props", "Roads", "World"})
        for (const std::string& path : resources::List<Object>(folder)) Instantiate(*resources::Load<Object>(path));
    Frames(2);
    for (const log::Capture::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
}

TEST_F(StreetTest, IsDrivenToItsEndWhereTheCarParks)
{
    log::Capture log;
    scenes::Load("Street");
    Frames(10);
    const Script script = Script::Read("tests/assets/drive_and_park.script");
    const RoutineHandle driving = Detach(script.Run());
    Object& car = *FindObject("/Player");
    const Bumps& bumps = car.Add<Bumps>();
    while (driving.IsRunning()) Frames(1);

    EXPECT_NEAR(car.Position().x, 6, 0.5f); // between the lines of the bay
    EXPECT_NEAR(car.Position().z, 186.4f, 0.7f);
    EXPECT_NEAR(DeltaAngle(0, car.Angles().y), 0, 10);
    EXPECT_GT(car.Up().y, 0.99f);
    EXPECT_EQ(bumps.hit, "");
    EXPECT_LT(car.Get<VehicleControl>()->speed, 0.1f);
    EXPECT_TRUE(Says("Street.Parked"));
    for (const log::Capture::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
}

TEST_F(StreetTest, TheSameDriveEndsTheSameToTheLastBit)
{
    const Script script = Script::Read("tests/assets/drive_and_park.script");
    scenes::Load("Street"); // chooses the language, which outlives a run
    Frames(2);
    std::vector<std::vector<uint64_t>> hashes(2);
    for (auto& run : hashes)
    {
        Restart();
        preferences::DeleteAll();
        random::Seed(1);
        time::SetDate({});
        scenes::Load("Street");
        const RoutineHandle driving = Detach(script.Run());
        for (int frame = 0; driving.IsRunning(); ++frame, Frames(1))
            if (frame % 50 == 0) run.push_back(StateHash()); // the first that differs tells when they part
    }
    EXPECT_GT(std::set(hashes[0].begin(), hashes[0].end()).size(), 10u);
    EXPECT_EQ(hashes[0], hashes[1]);
}

TEST_F(StreetTest, EveryDriveBeginsInTheRightLane)
{
    for (int drive = 0; drive < 24; ++drive)
    {
        scenes::Load("Street");
        Seconds(0.1f + 0.006f * drive); // frames and physics steps meet in every way
        const Vector3 place = FindObject("/Player")->Position();
        EXPECT_LT(glm::distance(place, Vector3(2, 0, 0)), 0.1f) << drive << ": " << place.x << " " << place.y;
    }
}

TEST_F(StreetTest, ButtonsCrashesAndTheEngineAreHeard)
{
    scenes::Load("Street");
    Seconds(0.5f);
    auto isHeard = [](const char* sound) {
        const auto* clip = resources::Load<Sound>(sound);
        return std::ranges::any_of(framework::GameManager::Instance()->EffectAudioSources,
                                   [&](const auto& source) { return source->clip == clip && source->IsPlaying(); });
    };
    const auto& idle = *FindObject("/Player/Engine/Idle")->Get<AudioSource>();
    const auto& engine = *FindObject("/Player/Engine/High")->Get<AudioSource>();
    const float idlePitch = engine.pitch, idleVolume = engine.volume;
    EXPECT_TRUE(idle.IsPlaying() && engine.IsPlaying());
    EXPECT_GT(idle.volume, 0);

    ui::Hold("Accelerator");
    Seconds(2.3);
    EXPECT_GT(engine.pitch, idlePitch);
    EXPECT_GT(engine.volume, idleVolume);
    ui::Hold("Right"); // into a parked car
    const auto isCrashHeard = [&] { return isHeard("Sounds/CollisionSoft") || isHeard("Sounds/CollisionHard"); };
    float patience = 5;
    for (; patience > 0 && !isCrashHeard(); patience -= FrameTime) Frames(1);
    EXPECT_GT(patience, 0);

    EXPECT_TRUE(ui::Press("Pause"));
    Frames(5);
    EXPECT_TRUE(isHeard("Sounds/ButtonClick"));
    EXPECT_EQ(engine.volume + idle.volume, 0);
}

TEST_F(StreetTest, ArrowsSteerGentlyAtFirstAndLettingGoOfOneSteersByTheOther)
{
    scenes::Load("Street");
    Seconds(0.5f);
    const auto& car = *FindObject("/Player")->Get<VehicleControl>();
    const int left = ui::Hold("Left");
    Seconds(0.1f);
    EXPECT_LT(car.steerAmount, 0);
    EXPECT_GT(car.steerAmount, -0.2f);
    Seconds(0.6f);
    EXPECT_EQ(car.steerAmount, -1);
    const int right = ui::Hold("Right");
    Frames(2);
    EXPECT_EQ(car.steerAmount, 0);
    ui::Release(left);
    Seconds(0.7f);
    EXPECT_EQ(car.steerAmount, 1);
    ui::Release(right);
    Frames(2);
    EXPECT_EQ(car.steerAmount, 0);
}

TEST_F(StreetTest, LampsTellWhatTheDriverDoes)
{
    scenes::Load("Street");
    Seconds(0.5f);
    const auto& car = *FindObject("/Player")->Get<VehicleControl>();
    auto shine = [](const std::vector<Ref<Object>>& lamps) {
        std::string lit;
        for (const auto& lamp : lamps)
            if (lamp->IsSwitchedOn()) lit += lamp->name + " ";
        return lit;
    };
    const std::vector<Ref<Object>> Rear{car.brakeLightsObj[0], car.reverseLights[0]},
        Front{car.headLights[0], car.dipperLights}, Sides{car.rightBlinker[0], car.leftBlinker[0]};
    EXPECT_EQ(shine(Rear) + shine(Front) + shine(Sides), "");
    const int brake = ui::Hold("Brake");
    Seconds(0.2f);
    EXPECT_EQ(shine(Rear), "Tail_Lights ");
    ui::Release(brake);
    Seconds(0.2f);
    EXPECT_EQ(shine(Rear), "");

    FindObject("/Daylight")->Get<Daylight>()->SetHour(23);
    Seconds(0.2f);
    EXPECT_EQ(shine(Rear) + shine(Front), "Tail_Lights Headlights ");
    // At night others see by one more lamp that it brakes.
    const Object& brakeLamps = *car.brakeLightsObj[0]->Find("BrakeLamps");
    EXPECT_FALSE(brakeLamps.IsActive());
    const int brakeAtNight = ui::Hold("Brake");
    Seconds(0.2f);
    EXPECT_TRUE(brakeLamps.IsActive());
    ui::Release(brakeAtNight);
    Seconds(0.2f);
    EXPECT_FALSE(brakeLamps.IsActive());
    for (const char* next : {"dipper headlights ", "Headlights ", "dipper headlights "}) // never without any
    {
        ui::Press("/Interface/Controls/Headlights");
        Seconds(0.2f);
        EXPECT_EQ(shine(Front), next);
    }

    ui::Press("BlinkLeft");
    Seconds(0.2f);
    EXPECT_EQ(shine(Sides), "left ");
    ui::Press("BlinkRight");
    Seconds(3.5f);
    EXPECT_EQ(shine(Sides), "right ");
    EXPECT_TRUE(FindObject("/Interface/Controls/BlinkRight/Lit")->IsActive());
    Seconds(1);
    EXPECT_EQ(shine(Sides), "");
    EXPECT_FALSE(FindObject("/Interface/Controls/BlinkRight/Lit")->IsActive());
}

TEST_F(StreetTest, GearsByHandAreChosenDuringAPause)
{
    scenes::Load("Street");
    Seconds(0.5f);
    const auto& car = *FindObject("/Player")->Get<VehicleControl>();
    EXPECT_FALSE(ui::Press("Gears"));
    ui::Press("Pause");
    Seconds(1);
    ui::Press("Options");
    Seconds(1);
    EXPECT_TRUE(ui::Press("/Settings/Dialog/Content/Pages/Driving/Gears/Switch"));
    Frames(2);
    ui::Press("OkButton");
    Seconds(1);
    ui::Press("Resume");
    Seconds(1);
    EXPECT_TRUE(ui::Press("Gears"));
    ui::Hold("Accelerator");
    Seconds(2);
    EXPECT_LT(car.myRigidbody->Velocity().z, -2);
}

TEST_F(StreetTest, AnArrowHeldTurnsTheCarIntoTheSideStreet)
{
    scenes::Load("Street");
    Seconds(0.5f);
    Object& car = *FindObject("/Player");
    auto& control = *car.Get<VehicleControl>();
    const Bumps& bumps = car.Add<Bumps>();
    auto driveUntil = [&](auto&& isThere) {
        for (float patience = 20; patience > 0 && !isThere(); patience -= FrameTime)
        {
            control.CarAccelForward(control.speed < 13 ? 1 : 0);
            Frames(1);
        }
    };
    driveUntil([&] { return car.Position().z > 71.5f; });
    const int arrow = ui::Hold("Right");
    driveUntil([&] { return DeltaAngle(0, car.Angles().y) > 80; });
    ui::Release(arrow);
    driveUntil([&] { return car.Position().x > 16; });
    EXPECT_GT(car.Position().x, 16);
    EXPECT_NEAR(car.Position().z, 78, 1.2f); // the middle of the right lane
    EXPECT_EQ(bumps.hit, "");
}
