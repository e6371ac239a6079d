// The wheel on the screen, the parking assistant, and what silences the car.

#include "city/curve.h"
#include "core/state/settings.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "play/hud/ui_manager.h"
#include "support/interface_test.h"
#include "support/newcomer.h"
#include "support/running_level.h"
#include "support/started_level.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/controls/fading_controls.h"
#include "vehicle/controls/steering.h"
#include "vehicle/drive/speed.h"
#include "vehicle/driving/auto_parking.h"
#include "vehicle/driving/car_sound_settings.h"
#include "vehicle/driving/handle_audio_listeners_on_pause.h"
#include "vehicle/driving/road_grip.h"

using namespace engine;

namespace
{

class SteeringTest : public InterfaceTest
{
protected:
    SteeringTest()
    {
        Object& rim = Add("Wheel", {100, 100, 300, 300}); // its middle at 250, 250
        wheel = &rim.Add<Steering>();
        wheel->UI_Element = rim.Get<Image>();
        Frames(2);
    }

    // Degrees that the wheel stands at after a finger has gone from one point to the other.
    float Turn(Vector2 from, Vector2 to)
    {
        Touch(1, input::Phase::Began, from);
        Touch(1, input::Phase::Moved, to);
        return wheel->wheelAngle;
    }
    void LetGo(Vector2 at) { Touch(1, input::Phase::Ended, at); }

    Steering* wheel;
};

class Bay : public ParkingGoal
{
    COMPONENT(Bay)
};

// A car that rolls along a road to a bay, whose way in is the road's.
class AutoParkingTest : public EngineTest
{
protected:
    AutoParkingTest()
    {
        Object& ground = CreateObject("Ground");
        ground.SetPosition({0, -0.5f, 0});
        ground.Add<BoxCollider>().size = {200, 1, 200};
        bay.Owner().SetPlace({0.3f, 0, 20}, Vector3(0, -90, 0));
        bay.Owner().Add<AutoParking>();
        car = Instantiate(*resources::Load<Object>("Cars/TestCar")).Get<VehicleControl>();
        level.myCar = car;
        Seconds(1);
        car->CarAccelForward(0.5f);
        Seconds(2);
    }
    float PlaceAfter(float seconds)
    {
        Seconds(seconds);
        return car->Owner().Position().z;
    }

    Bay& bay = CreateObject("Bay").Add<Bay>();
    RunningLevel& level = CreateObject("Level").Add<RunningLevel>();
    VehicleControl* car;
};

}

TEST_F(SteeringTest, TurnsWithTheFingerAroundItsMiddleUpToTheLock)
{
    EXPECT_NEAR(Turn({250, 350}, {350, 250}), 90, 0.5f);
    EXPECT_NEAR(wheel->GetAngle(), 0.45f, 0.01f);
    Touch(1, input::Phase::Moved, {250, 150});
    Touch(1, input::Phase::Moved, {150, 250});
    EXPECT_EQ(wheel->wheelAngle, 200);
    LetGo({150, 250});
}

TEST_F(SteeringTest, TurnsBackWhenItIsLetGo)
{
    Turn({250, 350}, {350, 250});
    Touch(1, input::Phase::Moved, {300, 163.4f}); // 150 degrees from above
    LetGo({300, 163.4f});
    Seconds(0.6f);
    EXPECT_GT(wheel->wheelAngle, 10);
    Seconds(0.2f);
    EXPECT_EQ(wheel->wheelAngle, 0);
}

TEST_F(SteeringTest, AFingerOnItsMiddleHasNoDirection)
{
    Turn({250, 350}, {255, 240});
    EXPECT_EQ(wheel->wheelAngle, 0);
    Touch(1, input::Phase::Moved, {350, 250}); // goes on from there
    EXPECT_LT(wheel->wheelAngle, 0);
    LetGo({350, 250});
}

TEST_F(SteeringTest, KeysHoldItToo)
{
    wheel->TurnTo(-0.5f);
    Seconds(1);
    EXPECT_EQ(wheel->GetAngle(), -0.5f);
    wheel->TurnTo(0);
    Seconds(1);
    EXPECT_EQ(wheel->GetAngle(), 0);
}

TEST_F(InterfaceTest, WheelAndPedalsFadeForKeysAndComeBackForAFingerOrTheMouse)
{
    auto& controls = Add("Controls", {0, 0, 300, 300}).Add<FadingControls>();
    engine::Group& pedal = CreateObject("Pedal").Add<engine::Group>();
    engine::Group& key = CreateObject("Key").Add<engine::Group>();
    engine::Group& hint = CreateObject("Hint").Add<engine::Group>();
    controls.controls = {pedal};
    controls.keys = {key};
    controls.instead = {hint};
    const auto shows = [&](float pedalShown) {
        Seconds(0.6f);
        EXPECT_EQ(pedal.opacity, pedalShown);
        EXPECT_EQ(key.opacity, 1);
        EXPECT_EQ(hint.opacity, pedalShown < 1);
    };
    const auto press = [&] {
        for (const bool isDown : {true, false}) input::SendKey("Up", isDown), Frames(3);
    };
    input::SendMouse(Vector2(50, 50));
    shows(1);
    press();
    shows(controls.faded);
    input::SendMouse(Vector2(60, 50));
    shows(1);
    press();
    ui::Touch({20, 20}, true); // as a key touches what it is bound to
    shows(controls.faded);
    ui::Release(ui::Touch({20, 20})); // a script's hand is the player's
    shows(1);
    press();
    shows(controls.faded);
    input::SendTouch(1, input::Phase::Began, {20, 20});
    shows(1);
    input::SendTouch(1, input::Phase::Ended, {20, 20});
}

TEST_F(AutoParkingTest, BrakesTheCarSoftlyOntoItsPlace)
{
    bay.checks = 1;
    const float place = PlaceAfter(0.2f) + 2;
    EXPECT_TRUE(car->activeControl);
    bay.Owner().SetPosition({0.3f, 0, place});
    car->myRigidbody->SetVelocity({0, 0, 5});
    bay.checks = 2;
    Seconds(0.1f);
    EXPECT_FALSE(car->activeControl);
    EXPECT_GT(car->myRigidbody->Velocity().z, 3);
    EXPECT_NEAR(PlaceAfter(2), place, 0.1f);
    EXPECT_NEAR(car->Owner().Position().x, 0, 0.1f); // straight on, wherever the middle of the bay is
    bay.VehicleParked();
    EXPECT_TRUE(car->activeControl);
}

TEST_F(AutoParkingTest, LeavesTheCarToWhoeverLeavesOrDoesNotWantIt)
{
    bay.checks = 2;
    Seconds(0.2f);
    EXPECT_FALSE(car->activeControl);
    KRVGameConstants::AutoParkingOn = false;
    Seconds(0.1f);
    EXPECT_TRUE(car->activeControl);
    KRVGameConstants::AutoParkingOn = true;
    bay.Owner().SetAngles({0, 90, 0}); // the way in is against the car's
    Seconds(0.2f);
    EXPECT_TRUE(car->activeControl);
}

// Such as a bus, which is taken long before it is there.
TEST_F(AutoParkingTest, PullsASlowCarGently)
{
    const float place = PlaceAfter(0) + 6;
    bay.Owner().SetPosition({0.3f, 0, place});
    car->myRigidbody->SetVelocity({0, 0, 1});
    bay.checks = 2;
    Seconds(0.2f);
    EXPECT_NEAR(car->myRigidbody->Velocity().z, 1.4f, 0.2f);
    EXPECT_NEAR(PlaceAfter(6), place, 0.2f);
}

TEST_F(AutoParkingTest, TakesNoCarThatRacesIntoTheBay)
{
    car->myRigidbody->SetVelocity({0, 0, 15});
    bay.checks = 2;
    Seconds(0.2f);
    EXPECT_TRUE(car->activeControl);
    car->myRigidbody->SetVelocity({0, 0, 5});
    Seconds(0.2f);
    EXPECT_FALSE(car->activeControl);
}

TEST_F(AutoParkingTest, ACarThatNobodyParksKeepsItsPedal)
{
    bay.checks = 0;
    car->CarAccelForward(1);
    Seconds(0.5f);
    EXPECT_EQ(car->accel, 1);
}

TEST_F(EngineTest, APauseThatIsShownTwiceLeavesTheCarItsVoice)
{
    Object& engine = CreateObject("Engine");
    auto& idle = engine.Add<AudioSource>();
    engine.Add<CarSoundSettings>().Idle = idle;
    Object& window = CreateObject("Pause");
    window.Add<HandleAudioListenersOnPause>();
    for (int i = 0; i < 2; ++i)
    {
        window.SetActive(true);
        EXPECT_FALSE(idle.IsEnabled());
        window.SetActive(false);
        EXPECT_TRUE(idle.IsEnabled());
    }
}

// So that a player who corrects his way knows what a press does.
TEST_F(StartedLevel, AShortPressTurnsASlowCarAndAFastOneByAboutAsMuch)
{
    StartLevel("Level_1");
    VehicleControl& car = *LevelController::Instance()->myCar;
    const auto turned = [&](float speed, float seconds) {
        car.Owner().SetPlace({2, 0.1f, -5}, Quaternion(1, 0, 0, 0));
        car.myRigidbody->SetVelocity(Forward * (speed / ShownSpeed(1)));
        Frames(3);
        input::SendKey("A", true);
        Seconds(seconds);
        input::SendKey("A", false);
        Seconds(0.6f);
        return Angle(car.Owner().Forward(), Forward);
    };
    for (const float speed : {18.0f, 30.0f, 45.0f})
    {
        EXPECT_NEAR(turned(speed, 0.25f), 3, 1.2f) << speed;
        EXPECT_NEAR(turned(speed, 0.4f), 7.5f, 2.5f) << speed;
    }
}

// At the lowest sensitivity, too, the car has to get round a corner.
TEST_F(StartedLevel, TheSensitivityChangesHowFastTheWheelsFollowAndNotHowFar)
{
    StartLevel("Level_1");
    const VehicleControl& car = *LevelController::Instance()->myCar;
    for (const ControlType type : {ControlType::STEERING, ControlType::TOUCHBUTTONS})
    {
        KRVGameConstants::CurrentControlType = type;
        UIManager::Instance()->UpdateDrive();
        std::vector<float> soon, far;
        for (const int step : {0, 10})
        {
            KRVGameConstants::tiltSensitivity() = step;
            input::SendKey("A", true);
            Seconds(0.3f);
            soon.push_back(-car.steer);
            Seconds(2);
            far.push_back(-car.steer);
            input::SendKey("A", false);
            Seconds(1);
        }
        EXPECT_LT(soon[0], soon[1] / 2);
        EXPECT_NEAR(far[0], 1, 0.01f);
        EXPECT_NEAR(far[1], 1, 0.01f);
    }
}

// By a newcomer with the keys. Without the brake assistant the wheels follow at another pace.
TEST_F(StartedLevel, ACornerCanBeTakenWithBothEndsOfEachSetting)
{
    StartLevel("Level_1");
    Object& field = CreateObject("Field"); // above the houses, where nobody is in the way
    field.SetPosition({0, 49.5f, 0});
    field.Add<BoxCollider>().size = {300, 1, 300};
    constexpr float Radius = 6, Straight = 30, Fast = 30, Slow = 11; // metres; speeds
    std::vector<Newcomer::Point> way;
    for (float along = 0; along < Straight; ++along) way.push_back({{0, along}, along < Straight - 14 ? Fast : Slow});
    for (float angle = 0; angle < 90; angle += 6)
        way.push_back(
            {{Radius * (1 - std::cos(glm::radians(angle))), Straight + Radius * std::sin(glm::radians(angle))}, Slow});
    for (float along = 0; along < Straight; ++along) way.push_back({{Radius + along, Straight + Radius}, Fast});

    VehicleControl& car = *LevelController::Instance()->myCar;
    for (const ControlType type : {ControlType::STEERING, ControlType::TOUCHBUTTONS})
        for (const bool hasAssistant : {true, false})
            for (const int sensitivity : {0, 10})
            {
                KRVGameConstants::CurrentControlType = type;
                KRVGameConstants::ABSOn = hasAssistant;
                KRVGameConstants::tiltSensitivity() = sensitivity;
                UIManager::Instance()->UpdateDrive();
                car.Owner().SetPlace({0, 50.1f, 0}, Quaternion(1, 0, 0, 0));
                car.myRigidbody->SetVelocity(Vector3(0));
                Newcomer driver(car, way);
                float time = 0, astray = 0; // seconds, metres
                for (; time < 20 && driver.Drive(); time += FrameTime)
                {
                    Frames(1);
                    const auto apart = [&](const auto& point) {
                        return glm::distance(point.place, city::Flat(car.Owner().Position()));
                    };
                    astray = std::max(astray, apart(*std::ranges::min_element(way, {}, apart)));
                }
                const std::string which = fmt::format("{}{} assistant, at {}", EnumName(type),
                                                      hasAssistant ? " with" : " without", sensitivity);
                EXPECT_LT(time, 20) << which;
                EXPECT_LT(astray, 2.5f) << which;
            }
}

TEST_F(StartedLevel, AWheelThatIsTurnedTooFarOnSnowThrowsNoCarAround)
{
    StartLevel("Level_1");
    Object& field = CreateObject("Field"); // above the houses, where there is room
    field.SetPosition({0, 49.5f, 0});
    field.Add<BoxCollider>().size = {300, 1, 300};
    field.Add<RoadGrip>();
    VehicleControl& car = *LevelController::Instance()->myCar;
    car.Owner().SetPlace({0, 50.1f, 0}, Quaternion(1, 0, 0, 0));
    car.myRigidbody->SetVelocity(Forward * (30 / ShownSpeed(1)));
    Steering& wheel = *UIManager::Instance()->Layout().steering;
    wheel.wheelBeingHeld = true;
    wheel.wheelAngle = -180;
    float most = 0; // degrees between where it points to and where it goes
    for (float time = 0; time < 3; time += FrameTime, Frames(1))
    {
        input::SendKey("W", car.speed < 30);
        most = std::max(most, Angle(car.Owner().Forward(), car.myRigidbody->Velocity()));
    }
    input::SendKey("W", false);
    EXPECT_LT(most, 12);
}

TEST_F(StartedLevel, AKeyLooksBackForAsLongAsItIsHeldAndReverseIsShownThoughThePedalsHaveFaded)
{
    StartLevel("Level_1");
    const MyCarCamera& views = *MyCarCamera::Instance();
    const Object& mark = *FindObject("/HUD/Controls/LeftHand/Speedometer/InReverse");
    const CarViews usual = views.CurrentCarView();
    input::SendKey("B", true);
    Seconds(0.5f);
    EXPECT_EQ(views.CurrentCarView(), CarViews::REAR);
    input::SendKey("B", false);
    Frames(2);
    EXPECT_EQ(views.CurrentCarView(), usual);
    EXPECT_FALSE(ui::IsShown(mark));

    input::SendKey("S", true);
    Seconds(2.5f);
    EXPECT_TRUE(ui::IsShown(mark));
    for (const bool isDown : {true, false}) input::SendKey("B", isDown), Frames(5);
    EXPECT_EQ(views.CurrentCarView(), CarViews::REAR) << "the car still reverses";
    input::SendKey("S", false);
}

// What lies behind the car comes nearer at the lower edge of the picture, and on its own side.
TEST_F(StartedLevel, WhoeverBacksUpSeesWhereToWithLeftOnTheLeft)
{
    StartLevel("Level_1");
    const Object& car = LevelController::Instance()->myCar->Owner();
    input::SendKey("S", true);
    Seconds(3.5f);
    const Camera& picture = *Camera::Main();
    float left = -1000;
    for (const float side : {-2.5f, 2.5f})
    {
        const Vector3 place =
            glm::inverse(picture.Owner().Rotation()) * (car.ToWorld({side, 0, -5}) - picture.Owner().Position());
        const float high = std::tan(glm::radians(picture.fieldOfView / 2)) * place.z;
        EXPECT_GT(place.x, std::exchange(left, place.x));
        EXPECT_LT(std::abs(place.x), high) << "in the picture, also in a narrow one";
        EXPECT_LT(std::abs(place.y), high) << side;
    }
    input::SendKey("S", false);
}

TEST_F(StartedLevel, WheelsWhirlUpDustOnLawnsAndNoneOnCarParks)
{
    StartLevel("Level_2");
    VehicleControl& car = *LevelController::Instance()->myCar;
    const auto emits = [&](Vector3 place) {
        const auto ground = physics::Raycast({place + Up * 50.0f, -Up});
        EXPECT_TRUE(ground && ground->collider->Owner().HasTag("grass")) << place.x;
        car.Owner().SetPlace(ground->point + Up * 0.05f, Quaternion(1, 0, 0, 0));
        car.myRigidbody->SetVelocity(Forward * 5.0f);
        Frames(12);
        return car.wheels[0].dust->emits;
    };
    EXPECT_TRUE(emits({250, 0, 130}));      // River Park
    EXPECT_FALSE(emits({138, 0, -324.5f})); // the way into a car park
    EXPECT_FALSE(emits({-54, 0, -86}));     // a square
}
