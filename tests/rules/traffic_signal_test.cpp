#include "rules/zones/traffic_signal.h"

#include "core/state/economy.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "rules/zones/judge.h"
#include "rules/zones/signal_panel.h"
#include "support/running_level.h"
#include "support/texts.h"
#include "vehicle/driving/vehicle_control.h"

using city::LightType;

namespace
{

// A lane leads along z to the stop line at 0.
class SignalTest : public EngineTest
{
protected:
    SignalTest()
    {
        Instantiate(*resources::Load<Object>("GameManager")); // with the player's wallet
        Object& ground = CreateObject("Ground");
        ground.SetPosition({0, -0.5f, 0});
        ground.Add<BoxCollider>().size = {1000, 1, 1000};
        level.myCar = car;
        judge::ForgetDeeds();
        Object& object = CreateObject("Panel");
        object.SetActive(false);
        auto* parts = &object.Add<OnEnabletrafficLightUI>();
        for (Ref<Object>* part : {&parts->trafficLightObject, &parts->red, &parts->yellow, &parts->green})
            *part = CreateObject("Part", &object);
        object.SetActive(true);
        parts->DisableObject();
        panel = parts;
        Seconds(1);
    }

    void Show(LightType type) { light.Play(static_cast<int>(type)); }
    void Go(float from, float to)
    {
        const float way = to > from ? 1 : -1;
        car.Owner().SetPlace({0, 0, from}, Vector3(0, way > 0 ? 0 : 180, 0));
        DriveOn(to);
    }
    void DriveOn(float to, float speed = 9) // metres per second
    {
        const float way = to > car.Owner().Position().z ? 1 : -1;
        for (; (to - car.Owner().Position().z) * way > 0; Frames(1)) car.myRigidbody->SetVelocity({0, 0, way * speed});
        car.myRigidbody->SetVelocity(Vector3(0));
    }
    std::string Told() { return std::exchange(hud.told, ""); }
    int Counted() { return judge::ForgetDeeds(); }

    RunningLevel& level = CreateObject("Level").Add<RunningLevel>();
    WrittenHud& hud = CreateObject("Hud").Add<WrittenHud>();
    VehicleControl& car =
        *Instantiate(*resources::Load<Object>("CarsPrefab/ts_suv_002"), {0, 0, -60}, Vector3(0)).Get<VehicleControl>();
    Object& signal = Instantiate(*resources::Load<Object>("Rules/Signal"), nullptr, [](Object& rule) {
        rule.Find("Light")->Get<city::TSTrafficLight>()->phases = {
            {LightType::Green}, {LightType::Red}, {LightType::Yellow}, {LightType::NoLights}};
    });
    city::TSTrafficLight& light = *signal.Find("Light")->Get<city::TSTrafficLight>();
    Ref<OnEnabletrafficLightUI> panel;
};

}

TEST_F(SignalTest, RedIsPunishedAndGreenPaysOnceInAWhile)
{
    const struct
    {
        LightType light;
        int coins, points, broken;
        const char* told;
    } colours[] = {{LightType::Red, 0, 0, 1, "You drove through a red light! "},
                   {LightType::Green, 20, 1, 0, "You obeyed the light! "},
                   {LightType::Yellow, 0, 1, 0, ""},
                   {LightType::NoLights, 0, 0, 0, ""}};
    for (const bool again : {false, true, false}) // the third time after a rest
    {
        if (again) Seconds(1);
        for (const auto& colour : colours)
        {
            Show(colour.light);
            Go(15, -15); // the other way nothing is judged
            EXPECT_EQ(Told(), "");
            const int coins = ScoreManager::GetCoinBalance(), points = ScoreManager::GetPlayerPointsBalance();
            Go(-15, 15);
            EXPECT_EQ(Told(), again ? "" : colour.told);
            EXPECT_EQ(Counted(), again ? 0 : colour.broken);
            EXPECT_EQ(ScoreManager::GetCoinBalance() - coins, again ? 0 : colour.coins);
            EXPECT_EQ(ScoreManager::GetPlayerPointsBalance() - points, again ? 0 : colour.points);
        }
        if (again) Seconds(KRVGameConstants::TrafficSignalActivateTime);
    }
}

TEST_F(SignalTest, ALightThatChangesWhileTheCarIsOnTheLineChangesNothing)
{
    Show(LightType::Yellow);
    Go(-15, 1);
    Show(LightType::Red);
    Seconds(1);
    DriveOn(15);
    DriveOn(-15); // backs up, out of everybody's way
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(Counted(), 0);
}

TEST_F(SignalTest, WhoeverStopsALittleLateAtRedWaitsThereForGreen)
{
    for (const bool waits : {true, false})
    {
        Show(LightType::Red);
        Go(-15, -5);
        DriveOn(1, 4);
        Seconds(1);
        EXPECT_EQ(Told(), Said("Rules.StopSign.Late") + " ");
        EXPECT_EQ(Counted(), 0);
        if (waits) Show(LightType::Green);
        DriveOn(15, 4);
        EXPECT_EQ(Told(), waits ? "You obeyed the light! " : "You drove through a red light! ");
        EXPECT_EQ(Counted(), !waits);
    }
}

TEST_F(SignalTest, WhoeverBacksUpOntoTheLineIsJudgedAsHeDrivesOn)
{
    for (const bool waits : {false, true})
    {
        Show(LightType::NoLights);
        Go(-15, 15);
        Show(LightType::Red);
        DriveOn(1);
        Seconds(1);
        EXPECT_EQ(Told(), "");
        if (waits) Show(LightType::Green);
        DriveOn(15, 4);
        EXPECT_EQ(Told(), waits ? "You obeyed the light! " : "You drove through a red light! ");
        EXPECT_EQ(Counted(), !waits);
    }
}

TEST_F(SignalTest, WhoWaitsAtTheLineSeesTheLightTurnGreenOnTheDisplay)
{
    auto shown = [&] {
        return std::string(panel->trafficLightObject->IsActive() ? "panel " : "") +
               (panel->red->IsActive() ? "red " : "") + (panel->yellow->IsActive() ? "yellow " : "") +
               (panel->green->IsActive() ? "green " : "");
    };
    Show(LightType::Red);
    Go(-60, -38);
    EXPECT_EQ(shown(), "") << "it is still far";
    DriveOn(-2);
    EXPECT_EQ(shown(), "panel red ");
    Seconds(1);
    EXPECT_EQ(Counted(), 0) << "he stands on the painted line, which is right";
    Show(LightType::Green);
    Frames(1);
    EXPECT_EQ(shown(), "panel green ");
    DriveOn(15);
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(Told(), "You obeyed the light! ");

    // A car that turns round before it gets there.
    Go(-50, -20);
    EXPECT_EQ(shown(), "panel green ");
    Go(-20, -45);
    EXPECT_EQ(shown(), "");
    Go(20, -20);
    EXPECT_EQ(shown(), "") << "comes from behind";
}

TEST_F(SignalTest, TheDisplayShowsTheCrossingUntilItIsBehind)
{
    Object& object = CreateObject("Railway");
    object.SetActive(false);
    auto& railway = object.Add<OnEnabletrafficLightUITrain>();
    for (Ref<Object>* part : {&railway.trafficLightObject, &railway.red, &railway.green})
        *part = CreateObject("Part", &object);
    object.SetActive(true);
    railway.DisableObject();
    Object& crossing = Instantiate(*resources::Load<Object>("Props/CrossingLight"), {3, 0, -32}, Vector3(0));
    Object& sight = CreateObject("Sight");
    sight.SetPlace({0, 1, -57}, Vector3(0, -90, 0));
    auto& box = sight.Add<BoxCollider>();
    box.isTrigger = true;
    box.size = {20, 2, 8};
    sight.Add<TrafficLightsHUDTrain>().trafficLight = crossing.Get<TrafficLightTrain>();

    Show(LightType::Red);
    Go(-75, -55);
    EXPECT_TRUE(railway.trafficLightObject->IsActive());
    EXPECT_TRUE(railway.green->IsActive()) << "no train comes";
    EXPECT_FALSE(panel->trafficLightObject->IsActive());
    crossing.Find("Red")->SetActive(true);
    Frames(1);
    EXPECT_TRUE(railway.red->IsActive());
    EXPECT_FALSE(railway.green->IsActive());
    DriveOn(-33);
    EXPECT_TRUE(railway.red->IsActive()) << "the car stands over its line, and near the signal";
    EXPECT_FALSE(panel->trafficLightObject->IsActive());
    DriveOn(-10);
    EXPECT_FALSE(railway.trafficLightObject->IsActive());
    EXPECT_TRUE(panel->red->IsActive());
}

TEST_F(SignalTest, ALightThatWaitsTurnsGreenOnce)
{
    auto& waiting =
        *Instantiate(*resources::Load<Object>("Props/TrafficSignal"), {50, 0, 0}, Vector3(0)).Get<TrafficSignal>();
    const auto* lamps = waiting.Get<city::TSTrafficLight>();
    Seconds(30);
    EXPECT_TRUE(lamps->red->IsActive());
    waiting.StartSignal();
    std::string seen;
    for (int second = 0; second < 40; ++second, Seconds(1))
        seen += lamps->green->IsActive() ? 'g' : lamps->yellow->IsActive() ? 'y' : 'r';
    EXPECT_EQ(std::unique(seen.begin(), seen.end()) - seen.begin(), 4);
    EXPECT_TRUE(seen.starts_with("rygr")) << seen;
}

// Below the red lamp: they are only there while it shines.
TEST_F(SignalTest, ADetectorMarksWhoPassesRed)
{
    auto put = [&](float z) -> TrafficDetector& {
        Object& zone = CreateObject("Detector", light.red);
        zone.SetPosition({0, 1, z});
        auto& box = zone.Add<BoxCollider>();
        box.isTrigger = true;
        box.size = {4, 2, 1};
        return zone.Add<TrafficDetector>();
    };
    signal.Find("Line")->SetActive(false);
    TrafficDetector &before = put(-5), &behind = put(5);
    before.detect = true;
    before.detector = behind.Owner();
    Show(LightType::Red);
    Go(-15, 15);
    EXPECT_EQ(Told(), "Don't break the traffic signal! ");
    EXPECT_EQ(Counted(), 1);
    Show(LightType::Green);
    Go(-15, 15);
    Show(LightType::Red);
    Go(15, -15); // not marked anew
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(Counted(), 0);
}
