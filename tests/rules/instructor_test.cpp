#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/ui/interface.h"
#include "framework/dialogs/dialog_manager.h"
#include "rules/instructor/load_instructor_image.h"
#include "rules/instructor/notification_collider.h"
#include "rules/instructor/patience.h"
#include "rules/zones/light_change.h"
#include "rules/zones/traffic_signal.h"
#include "support/running_level.h"
#include "support/started_level.h"
#include "vehicle/characters/person.h"

namespace
{

class MessageTest : public EngineTest
{
protected:
    // Through a zone in the middle.
    std::string Pass()
    {
        hud.told = "";
        for (float z = -10; z < 10; z += 0.5f, Frames(1)) car.SetPosition({0, 1, z});
        return hud.told;
    }

    WrittenHud& hud = CreateObject("Hud").Add<WrittenHud>();
    Object& car = []() -> Object& {
        Object& object = CreateObject("Car");
        object.tag = "Car";
        object.SetPosition({0, 1, -10});
        object.Add<RigidBody>().isKinematic = true;
        object.Add<BoxCollider>().isTrigger = true;
        return object;
    }();
};

}

TEST_F(MessageTest, TheInstructorSpeaksWhereTheAuthorWantsHimTo)
{
    Object& zone = Instantiate(*resources::Load<Object>("Rules/Message"), nullptr, [](Object& object) {
        object.Get<NotificationCollider>()->message = LocalisableText::CreateNonLocalised("Rules.NoParking");
    });
    EXPECT_EQ(Pass(), "No Parking! ") << "a key is found whether it is marked as one or not";
    EXPECT_EQ(hud.mood, Mood::Calm);
    EXPECT_EQ(Pass(), "") << "once";
    Destroy(&zone);

    Object& silent = Instantiate(*resources::Load<Object>("Rules/Message"));
    EXPECT_EQ(Pass(), "");
    Destroy(&silent);
    Frames(1);

    Object& many = CreateObject("Many");
    many.SetPosition({0, 1, 0});
    many.Add<BoxCollider>().isTrigger = true;
    many.SetActive(false);
    many.Add<MultipleNotificationCollider>().message = {LocalisableText::CreateNonLocalised("Left!"),
                                                        LocalisableText::CreateNonLocalised("Right!")};
    many.SetActive(true);
    std::set<std::string> heard;
    for (int i = 0; i < 20; ++i) heard.insert(Pass());
    EXPECT_EQ(heard, (std::set<std::string>{"Left! ", "Right! "}));
}

using InstructorTest = EngineTest;

// From the menu and back, with the other group.
TEST_F(InstructorTest, ThePlayerChoosesWhoTeaches)
{
    scenes::Load("Main_Menu_Day");
    Frames(3);
    ASSERT_TRUE(ui::Press("/Menu/Instructor"));
    Frames(3);
    ASSERT_TRUE(scenes::IsLoaded("Instructor"));
    ASSERT_TRUE(ui::Press("Men"));
    Frames(3);
    EXPECT_EQ(KRVGameConstants::SelectedInstructorGroup, 1);
    ASSERT_TRUE(ui::Press("Continue"));
    Frames(3);
    ASSERT_TRUE(scenes::IsLoaded("Main_Menu_Day")) << "the settings are a part of it";
    EXPECT_EQ(FindObject("/Menu/Instructor/Icon")->Get<Image>()->sprite,
              resources::Load<Sprite>("Pictures/Instructors/TomHappy"));
}

TEST_F(InstructorTest, TheOneWhoSpeaksAndGetsInFitsThePlayersProgress)
{
    Object& portrait = CreateObject("Portrait");
    portrait.SetActive(false);
    auto& image = portrait.Add<Image>();
    auto& face = portrait.Add<LoadInstructorImage>();
    face.instructorData = resources::Load<InstructorData>("Pictures/Instructors/Instructors");
    const std::pair<int, const char*> levels[] = {{0, "Nora"}, {36, "Nora"}, {37, "Lea"}, {104, "Lea"}, {105, "Ruth"}};
    for (const auto& [level, name] : levels)
        for (const Mood mood : {Mood::Happy, Mood::Stern, Mood::Calm})
        {
            KRVGameConstants::LastPlayedLevelNo = level;
            KRVGameConstants::SelectedInstructorMood = mood;
            portrait.SetActive(true);
            EXPECT_EQ(image.sprite,
                      resources::Load<Sprite>(fmt::format("Pictures/Instructors/{}{}", name, EnumName(mood))));
            portrait.SetActive(false);
            Object& group = Instantiate(*resources::Load<Object>("People/DriverAndTeacher"));
            EXPECT_EQ(group.Find("People/Teacher")->Get<Person>()->model->path, fmt::format("Models/People/{}", name));
        }
    face.showHappy = true;
    portrait.SetActive(true);
    EXPECT_EQ(image.sprite, resources::Load<Sprite>("Pictures/Instructors/RuthHappy")) << "whatever the mood is";
}

TEST_F(InstructorTest, ALessonAboutOneThingIsLostByWhoeverDoesThatWrong)
{
    auto& level = CreateObject("Level").Add<RunningLevel>();
    Object &situation = CreateObject("Situation"), &zone = CreateObject("Zone", &situation);
    auto& patience = CreateObject("Patience").Add<Patience>();
    patience.about = situation;
    patience.mistakes = 1;
    const auto blame = [&](const Object* where) {
        judge::Blame(judge::Rule::People, Notice::Plain("No!"), where);
        Seconds(2);
        return level.told;
    };
    EXPECT_EQ(blame(nullptr), "");
    EXPECT_EQ(blame(&CreateObject("Elsewhere")), "");
    EXPECT_EQ(blame(&zone), "lost ");
}

TEST_F(StartedLevel, ExplainsTheLessonsOwnMistakeWhateverElseWasBroken)
{
    StartLevel("Level_2");
    Seconds(1);
    for (const judge::Rule rule : {judge::Rule::Crash, judge::Rule::Pavement, judge::Rule::Blinkers})
    {
        judge::Blame(rule, Notice::Plain("told"));
        if (rule == judge::Rule::Crash) Seconds(2); // the others are one deed
    }
    Frames(5);
    EXPECT_TRUE(ui::Shows(GlobalLocalisation::GetTextOrKey("Advice.Blinkers")));
}

// He would come to the houses.
TEST_F(StartedLevel, WhoeverSignalsAndThenTurnsTooLateReadsSoAndTriesAgainForNothing)
{
    StartLevel("Level_2");
    const VehicleControl& car = *LevelController::Instance()->myCar;
    const float corner = FindObject("/Corners/First")->Position().x;
    Press("E");
    input::SendKey("W", true);
    ASSERT_TRUE(WaitUntil([&] { return car.Owner().Position().x < corner + 3; }));
    input::SendKey("W", false);
    input::SendKey("D", true);
    EXPECT_TRUE(WaitUntil([] { return framework::DialogManager::Count() > 0; }));
    input::SendKey("D", false);
    Frames(5);
    EXPECT_TRUE(ui::Shows(GlobalLocalisation::GetTextOrKey("Advice.Blinkers.Late")));
    Press("Return");
    Seconds(1);
    EXPECT_GT(car.Owner().Position().x, corner + 30);
    EXPECT_EQ(LevelController::Instance()->currentGameState, AllGameStates::INGAME);
    EXPECT_TRUE(judge::deeds.empty());
}

TEST_F(StartedLevel, IsOverForWhoeverComesToTheGoalWithTheMistake)
{
    StartLevel("Level_2");
    Seconds(1);
    judge::Blame(judge::Rule::Blinkers, Notice::Plain("told"));
    LevelController::Instance()->WinTheGame();
    Seconds(3);
    EXPECT_EQ(scenes::Active()->name, "InterimScreen");
}

TEST_F(StartedLevel, AnExaminerSmilesAtWhoeverHasPassed)
{
    StartLevel("Level_27");
    Seconds(1);
    judge::Warn(Notice::Plain("told"));
    EXPECT_EQ(KRVGameConstants::SelectedInstructorMood, Mood::Stern);
    LevelController::Instance()->WinTheGame();
    Frames(3);
    EXPECT_TRUE(ui::Shows(text::ToUpper(GlobalLocalisation::GetTextOrKey("Exam.Examiner"))));
    EXPECT_EQ(KRVGameConstants::SelectedInstructorMood, Mood::Happy);
}

// Else it would show an empty street: after the words the car stands farther back again.
TEST_F(StartedLevel, ThePhotoOfWhoeverGoesAtRedComesBeforeTheWords)
{
    StartLevel("Level_77");
    for (GreenWave* wave : FindComponents<GreenWave>()) wave->SetEnabled(false);
    const Object& situation = *FindObject("/RedLightPhoto");
    const auto lines = FindComponents<SignalLine>();
    const auto isThere = [&](const SignalLine* line) {
        return glm::distance(line->Owner().Position(), situation.Position()) < 8 &&
               glm::dot(line->Owner().Forward(), situation.Forward()) > 0.7f;
    };
    const auto line = std::ranges::find_if(lines, isThere);
    ASSERT_NE(line, lines.end());
    VehicleControl& car = *LevelController::Instance()->myCar;
    const auto place = [&](float z) {
        car.Owner().SetPlace(situation.ToWorld({0, 0.1f, z}), situation.Rotation());
        Seconds(0.3f);
    };
    for (const float z : {-90.0f, -80.0f, -70.0f, -8.0f}) place(z); // where it can try again
    for (int i = 0; i < 4; ++i) WaitUntil([&] { return (*line)->light->Now().type == city::LightType::Red; });
    car.myRigidbody->SetVelocity(situation.Forward() * 11.0f);
    Seconds(2);
    EXPECT_TRUE(ui::Shows("RED SIGNAL BROKEN"));
    EXPECT_EQ(judge::deeds.size(), 0);
    Press("Escape"); // closes the photo, and opens no pause over it
    Seconds(0.5f);
    EXPECT_EQ(judge::deeds.size(), 1);
    EXPECT_EQ(framework::DialogManager::Count(), 1);
    Press("Return");
    Seconds(2);
    EXPECT_EQ(framework::DialogManager::Count(), 0);
    EXPECT_LT(situation.ToLocal(car.Owner().Position()).z, -20);
}

TEST_F(StartedLevel, GoesOnForwardsAfterAMistakeInReverse)
{
    KRVGameConstants::IsManualTransmission = true;
    StartLevel("Level_2");
    input::SendKey("Up", true);
    Seconds(5);
    input::SendKey("Up", false);
    const auto shows = [](const char* gear) {
        return ui::IsShown(*FindObject(std::string("/HUD/Controls/LeftHand/Gears/") + gear));
    };
    Press("R");
    EXPECT_TRUE(shows("Reverse"));
    judge::Blame(judge::Rule::Blinkers, Notice::Plain("told"));
    Frames(5);
    Press("Escape"); // the card
    EXPECT_TRUE(shows("Forward"));
    EXPECT_FALSE(shows("Reverse"));
}
