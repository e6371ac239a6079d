// While driving, nothing covers anything else, whatever the shape of the window.

#include "engine/app/screen.h"
#include "engine/core/text.h"
#include "engine/storage/preferences.h"
#include "engine/ui/box.h"
#include "engine/ui/text.h"
#include "freedrive/blueprints/blueprint_collectors.h"
#include "play/hud/ui_manager.h"
#include "play/level/game_play_manager.h"
#include "rules/zones/judge.h"
#include "support/started_level.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{

struct ShownDrive
{
    const char* level;
    std::vector<const char*> notices; // one at a time
};
const ShownDrive drives[] = {
    {"Level_2",
     {"/HUD/Notice", "/HUD/Reward", "{}/BlinkersNotice", "{}/Tutorial", "/HUD/Controls/TrafficLight/Panel",
      "/HUD/Controls/RailwayLight/Panel", "{}/SeatBelt/Ask", "{}/Speedometer/HowToReverse",
      "/HUD/Controls/DamageHint"}},
    {"Level_161", {"/HUD/Notice", "/HUD/Reward", "{}/BlinkersNotice"}},
    {"Level_202", {"/HUD/Notice", "/Minimap/Map/Small/Hint/Text"}},
};
std::ostream& operator<<(std::ostream& out, const ShownDrive& drive) { return out << drive.level; }

constexpr const char* alwaysThere[] = {"/HUD/Controls/Pause",
                                       "/HUD/Controls/View",
                                       "/HUD/Controls/LookBack",
                                       "/HUD/Controls/Damage",
                                       "/Minimap/Map/Small",
                                       "/Race/Standings/Panel",
                                       "{}/Steering",
                                       "{}/BlinkLeft",
                                       "{}/Horn",
                                       "{}/BlinkRight",
                                       "{}/Speedometer",
                                       "{}/StartEngine",
                                       "{}/SeatBelt",
                                       "{}/Headlights",
                                       "{}/Gears",
                                       "{}/Brake",
                                       "{}/Accelerator"};

struct Area
{
    Vector2 low, high; // pixels
};
Area AreaOf(const Object& element)
{
    const auto* box = element.Get<Box>();
    const Rect area = box->Area();
    return {box->ToScreen({area.x, area.y}), box->ToScreen(Vector2(area.x, area.y) + area.Size())};
}
void ExpectApart(const Object& one, const Object& other)
{
    const Area a = AreaOf(one), b = AreaOf(other);
    const Vector2 common = glm::min(a.high, b.high) - glm::max(a.low, b.low);
    EXPECT_FALSE(common.x > 1 && common.y > 1)
        << one.Path() << " covers " << common.x << " x " << common.y << " of " << other.Path();
}

class DriveDisplay : public StartedLevel, public testing::WithParamInterface<ShownDrive>
{
protected:
    // "{}" stands for the hand that steers.
    Object* Find(const std::string& path) const { return FindObject(text::Replace(path, "{}", hand)); }
    std::vector<Object*> Shown() const
    {
        std::vector<Object*> shown;
        for (const char* path : alwaysThere)
            if (Object* part = Find(path); part && ui::IsShown(*part)) shown.push_back(part);
        return shown;
    }
    void ExpectRoom()
    {
        const auto parts = Shown();
        for (size_t i = 0; i < parts.size(); ++i)
            for (size_t j = 0; j < i; ++j) ExpectApart(*parts[i], *parts[j]);
        for (const char* path : GetParam().notices)
        {
            Object& notice = *Find(path);
            notice.SetActive(true);
            Seconds(0.6f); // it pops up
            for (const Object* part : parts) ExpectApart(notice, *part);
            notice.SetActive(false);
        }
    }

    std::string hand;
};

}

TEST_P(DriveDisplay, HasRoomForAllInWindowsOfAnyShape)
{
    preferences::SetText("Language", "German"); // the longest
    StartLevel(GetParam().level, false);
    for (const char* side : {"/HUD/Controls/LeftHand", "/HUD/Controls/RightHand"})
    {
        if (!hand.empty()) FindObject(hand)->SetActive(false);
        hand = side;
        FindObject(hand)->SetActive(true);
        for (const char* part : {"{}/Headlights", "{}/Gears"}) Find(part)->SetActive(true);
        for (const auto& [width, height] : {std::pair(1280, 720), {720, 1280}, {900, 900}, {2560, 1080}, {640, 360}})
        {
            SCOPED_TRACE(fmt::format("{}x{}", width, height));
            screen::SetSize(width, height);
            Frames(2);
            ExpectRoom();
        }
    }
}
INSTANTIATE_TEST_SUITE_P(In, DriveDisplay, testing::ValuesIn(drives),
                         [](const auto& test) { return std::string(test.param.level); });

using NoticesFromTheSeat = StartedLevel;

TEST_F(NoticesFromTheSeat, HideNoMirror)
{
    preferences::SetText("Language", "German");
    ASSERT_NO_FATAL_FAILURE(StartLevel("Level_201"));
    MyCarCamera::Instance()->ChangeCamera(CarViews::INTERIOR, false);
    Seconds(5); // the praise for belt and engine
    const Object& mirror = *GamePlayManager::Instance()->myCar->Owner().Find("RearViewMirror(Clone)/Housing");
    for (const auto& [width, height] : {std::pair(1280, 720), {720, 1280}, {800, 1280}, {832, 1280}, {640, 360}})
    {
        SCOPED_TRACE(fmt::format("{}x{}", width, height));
        screen::SetSize(width, height);
        for (const char* path :
             {"/HUD/Notice", "/HUD/Reward", "/HUD/Controls/LeftHand/BlinkersNotice", "/HUD/Controls/DamageHint",
              "/Minimap/Map/Small/Hint/Text", "/CarBluePrints/BluePrints/Found"})
        {
            Object& notice = *FindObject(path);
            notice.SetActive(true);
            Frames(2);
            ExpectApart(notice, mirror);
            notice.SetActive(false);
        }
    }
}

TEST_F(NoticesFromTheSeat, LetTheInstructorFinish)
{
    ASSERT_NO_FATAL_FAILURE(StartLevel("Level_201"));
    Seconds(5);
    judge::Warn(Notice::Of("Rules.Pavement.Early"));
    CarSpecificBluePrintCollector::found("ts_vin_002");
    const auto isFound = [] { return ui::IsShown(*FindObject("/CarBluePrints/BluePrints/Found")); };
    Seconds(1);
    EXPECT_FALSE(isFound());
    Seconds(5);
    EXPECT_TRUE(isFound());
}

using HowToReverseTest = StartedLevel;

TEST_F(HowToReverseTest, IsToldToWhoeverHoldsTheBrakeUntilHeHasReversed)
{
    ASSERT_NO_FATAL_FAILURE(StartLevel("Level_2"));
    const Object& hint = *FindObject("/HUD/Controls/LeftHand/Speedometer/HowToReverse");
    const auto hold = [&](const char* key, float seconds) {
        input::SendKey(key, true);
        Seconds(seconds);
        const bool isShown = ui::IsShown(hint);
        input::SendKey(key, false);
        Seconds(0.3f);
        return isShown;
    };
    hold("Up", 1.5f);
    for (int i = 0; i < 2; ++i)
    {
        EXPECT_TRUE(hold("Down", 6)) << i;
        EXPECT_FALSE(hold("Down", 2)) << "he backs up";
        hold("Up", 2);
    }
    EXPECT_FALSE(hold("Down", 4)) << "he knows how to";
}

TEST_F(HowToReverseTest, IsToldToWhoeverStandsPastThePlaceToParkIn)
{
    ASSERT_NO_FATAL_FAILURE(StartLevel("Level_10"));
    const Object& hint = *FindObject("/HUD/Controls/LeftHand/Speedometer/HowToReverse");
    const auto level = GamePlayManager::Instance();
    Object& car = level->myCar->Owner();
    const auto put = [&](Vector3 place, Vector3 way) {
        car.SetPlace(place, LookRotation(way));
        Seconds(4);
    };
    for (const bool isDown : {true, false}) input::SendKey("Up", isDown), Seconds(2);
    EXPECT_FALSE(ui::IsShown(hint));
    const Object& flag = *level->currentParkingspot;
    put(flag.Position(), flag.Forward());
    const Object& bay = *level->currentParkingspot;
    ASSERT_EQ(bay.name, "Bay");
    put(bay.Position() + bay.Right() * 9.0f, bay.Right());
    EXPECT_TRUE(ui::IsShown(hint));
}

// Beside the speedometer, or by the instructor.
TEST_F(HowToReverseTest, IsToldOnceToWhoeverHasDrivenPastHisBay)
{
    ASSERT_NO_FATAL_FAILURE(StartLevel("Level_1"));
    const Object& hint = *FindObject("/HUD/Controls/LeftHand/Speedometer/HowToReverse");
    const auto words = [](const char* key) { return LocalisableText::CreateLocalised(key).GetValue(); };
    VehicleControl& car = *GamePlayManager::Instance()->myCar;
    const Object& bay = *GamePlayManager::Instance()->currentParkingspot;
    for (const auto& [left, isManual, how] :
         {std::tuple(8, false, "Rules.Reverse"), {8, true, "Rules.BackUp.Gear"}, {0, false, ""}})
    {
        SCOPED_TRACE(fmt::format("{} {}", left, isManual));
        KRVGameConstants::ReverseHintsLeft = left;
        KRVGameConstants::IsManualTransmission = isManual;
        car.UpdateManualDrive();
        UIManager::Instance()->HideNotices();
        car.Owner().SetPlace(bay.Position() + bay.Right() * 7.0f, LookRotation(bay.Right()));
        for (int i = 0; i < 20; ++i, Frames(1)) car.myRigidbody->SetVelocity(bay.Right() * 3.0f);
        car.myRigidbody->SetVelocity({});
        Seconds(3);
        EXPECT_EQ(ui::IsShown(hint), left > 0);
        EXPECT_EQ(left > 0, *how && ui::Shows(words(how)));
        const Notice* told = UIManager::Instance()->Told();
        ASSERT_TRUE(told);
        EXPECT_TRUE(told->message.starts_with(words("Rules.Park.Behind"))) << told->message;
        EXPECT_EQ(told->tellsWayBack, left == 0) << told->message;
    }
}

TEST_F(HowToReverseTest, IsToldToWhoeverStandsAskewInHisBayAndSoonLetsGoOfTheBrake)
{
    ASSERT_NO_FATAL_FAILURE(StartLevel("Level_1"));
    VehicleControl& car = *GamePlayManager::Instance()->myCar;
    const Object& bay = *GamePlayManager::Instance()->currentParkingspot;
    const Vector3 way = AngleAxis(30, Up) * bay.Right();
    car.Owner().SetPlace(bay.Position() - way * 2.5f, LookRotation(way));
    for (int i = 0; i < 20; ++i, Frames(1)) car.myRigidbody->SetVelocity(way * 3.0f);
    input::SendKey("Down", true);
    Seconds(1);
    input::SendKey("Down", false);
    Seconds(1);
    const Notice* told = UIManager::Instance()->Told();
    ASSERT_TRUE(told);
    EXPECT_TRUE(told->tellsWayBack) << told->message;
}

using DamageHintTest = StartedLevel;

TEST_F(DamageHintTest, TellsANewcomerOnceWhatTheBarIsForAndInterruptsNobody)
{
    const auto isTold = [] { return ui::IsShown(*FindObject("/HUD/Controls/DamageHint")); };
    for (const bool isFirst : {true, false})
    {
        ASSERT_NO_FATAL_FAILURE(StartLevel("Level_4"));
        EXPECT_EQ(WaitUntil(isTold), isFirst);
        for (const char* other : {"/HUD/Notice", "/HUD/Reward"}) EXPECT_FALSE(isFirst && FindObject(other)->IsActive());
        if (!isFirst) break;
        judge::Warn(Notice::Of("Rules.Pavement.Early")); // before he has read it
        Seconds(0.5f);
        EXPECT_FALSE(isTold());
        EXPECT_TRUE(WaitUntil(isTold));
        Seconds(4);
        EXPECT_TRUE(isTold());
    }
}

using PassingNoticeTest = StartedLevel;

TEST_F(PassingNoticeTest, GoesOnceItIsNoLongerSoAndTheHintThatItPushedOutComesBack)
{
    ASSERT_NO_FATAL_FAILURE(StartLevel("Level_12"));
    Seconds(8); // what is said at the start
    const auto hud = UIManager::Instance();
    bool isOff = true, isAhead = true;
    const Notice hint = Notice::Of("L3.Ahead").While(hud, [&] { return isAhead; });
    const Notice scolding = Notice::Of("Rules.Pavement.Early").While(hud, [&] { return isOff; });
    const auto told = [&] { return hud->Told() ? hud->Told()->text.Data : "nothing"; };
    const auto scold = [&](const Notice& before) {
        isOff = true;
        judge::Instruct(Mood::Calm, before);
        Seconds(1);
        judge::Warn(scolding);
        Seconds(0.5f);
        EXPECT_EQ(told(), "Rules.Pavement.Early");
        isOff = false;
        Seconds(0.3f);
        EXPECT_EQ(told(), "Rules.Pavement.Early") << "it can be seen";
        Seconds(1);
    };
    scold(hint);
    EXPECT_EQ(told(), "L3.Ahead");
    isAhead = false;
    Seconds(1.5f);
    EXPECT_EQ(told(), "nothing");
    judge::Instruct(Mood::Calm, hint);
    EXPECT_EQ(told(), "nothing") << "it was no longer so before it was said";

    isAhead = true;
    scold(hint.While(hud, [&] { return isOff; }));
    EXPECT_EQ(told(), "nothing") << "what it pushed out is over too";

    isOff = true;
    hud->ShowNotificationPanel(Mood::Calm, scolding.Important());
    judge::Instruct(Mood::Calm, hint);
    EXPECT_EQ(told(), "Rules.Pavement.Early") << "the next one waits for what is important";
    isOff = false;
    Seconds(1.5f);
    EXPECT_EQ(told(), "L3.Ahead");
}

// As a driver does who turns, honks and speeds up at once.
TEST_F(StartedLevel, KeysThatGoUpWithOthersCountLikeAnyOther)
{
    StartLevel("Level_2", false);
    const GamePlayManager& level = *GamePlayManager::Instance();
    const VehicleControl& car = *level.myCar;
    const auto press = [&](std::initializer_list<const char*> keys) {
        for (const bool isDown : {true, false})
        {
            for (const char* key : keys) input::SendKey(key, isDown);
            Frames(5);
        }
    };
    press({"G", "X", "H"});
    EXPECT_TRUE(level.cockpit.Belt().IsOn());
    EXPECT_TRUE(level.engineStarted);
    press({"W", "Left", "H", "Q"});
    EXPECT_TRUE(car.isLeftBlinkerOn);
    press({"Right", "S", "H", "E"});
    EXPECT_TRUE(car.isRightBlinkerOn);
}
