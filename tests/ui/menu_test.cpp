// The tabs of the main menu, and the way back.

#include "core/state/progress.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/core/scene.h"
#include "engine/input/input.h"
#include "engine/net/http.h"
#include "engine/render/camera.h"
#include "engine/storage/preferences.h"
#include "engine/ui/button.h"
#include "engine/ui/interface.h"
#include "engine/ui/segmented_control.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "framework/game/game_manager.h"
#include "framework/localisation/global_localisation.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "levels/level_data_manager.h"
#include "support/engine_test.h"
#include "ui/garage/base_garage.h"
#include "ui/menu/menu_bottom_toggle.h"
#include "ui/navigation/back_button.h"

using namespace KRVGameConstants;

namespace
{

class Screen : public BackButtonFunction
{
    COMPONENT(Screen)

public:
    int asked = 0;
    void GoBack() override { ++asked; }
};

class MenuTest : public EngineTest
{
protected:
    void Open(const char* scene)
    {
        scenes::Load(scene);
        Frames(4);
    }
    // Of a car, in the list of lessons: by the button whose text begins so.
    void AnswerOffer(const char* button)
    {
        ASSERT_TRUE(ui::Press("/Menu/Car"));
        Seconds(0.5f);
        for (engine::Button* each : FindObject("/Dialogs")->GetAllInChildren<engine::Button>())
            if (std::string(each->Owner().GetInChildren<Text>()->text).starts_with(button))
                each->Owner().name = "Answer";
        ASSERT_TRUE(ui::Press("Answer"));
        Seconds(0.5f);
    }
    std::string OpenScenes() const
    {
        std::string names;
        for (const Scene* scene : scenes::All()) names += scene->name + " ";
        return names;
    }
};

}

TEST_F(MenuTest, OpensTheTabWhereThePlayerWas)
{
    PreviousScene = CurrentScene = "";
    MainMenuState = MENUSTATE::FreeDrive_Menu;
    Open("Main_Menu_Day");
    EXPECT_EQ(OpenScenes(), "Main_Menu_Day FreeDrive_Menu ");
    EXPECT_TRUE(ui::Press("Menu/Tabs/Career"));
    Frames(10);
    EXPECT_EQ(OpenScenes(), "Main_Menu_Day Campus_Menu ");
    EXPECT_EQ(MainMenuState, MENUSTATE::Campus_Menu);
    EXPECT_EQ(chapterMode, ChapterMode::Career);

    net::SetOnline(true);
    EXPECT_TRUE(ui::Press("Menu/Rewards"));
    Frames(10);
    KRVBackButtonHelper::BackButtonPressed();
    Frames(10);
    EXPECT_EQ(OpenScenes(), "Main_Menu_Day Campus_Menu ");
    EXPECT_EQ(FindObject("/Menu/Tabs")->Get<SegmentedControl>()->Selected(), static_cast<int>(MENUSTATE::Campus_Menu));
}

TEST_F(MenuTest, ScenesMayAskForTheLevelsOfTheChapterThatWasOpen)
{
    for (const auto& [before, opened] :
         {std::pair(MENUSTATE::Challenge_Menu, "Challenge_Menu "), {MENUSTATE::Shop_Menu, "Campus_Menu "}})
    {
        PreviousScene = CurrentScene = "";
        MainMenuState = before;
        Open("Main_Menu_Day");
        MenuBottomToggle::Instance()->LoadLevelMenu();
        Frames(10);
        EXPECT_EQ(OpenScenes(), std::string("Main_Menu_Day ") + opened);
    }
}

TEST_F(MenuTest, TheFirstButtonDrivesOnWithTheLessonThatIsNext)
{
    const auto names = [&](const char* key, int lesson) {
        MainMenuState = MENUSTATE::Campus_Menu;
        Open("Main_Menu_Day");
        return ui::Shows(GlobalLocalisation::FormatText(key, {lesson}));
    };
    EXPECT_TRUE(names("Menu.DriveOn", 1));
    for (int number = 1; Level* level = LevelOf(ChapterMode::Career, number); ++number)
    {
        level->IsUnlocked = true;
        for (int star = 1; star <= (number == 7 ? 2 : 3); ++star) level->StarWon(star, true);
    }
    EXPECT_TRUE(names("Menu.MoreStars", 7));
    LevelOf(ChapterMode::Career, 7)->StarWon(3, true);
    std::set<const Level*> offered;
    for (int i = 0; i < 10; ++i) offered.insert(levels::Offered());
    EXPECT_GT(offered.size(), 1u) << "there is no next one any more";
}

TEST_F(MenuTest, WhoeverHasDrivenThreeTimesIsInvitedIntoTheGarageOnce)
{
    const auto invites = [this](int levelsPlayed) {
        GameManager::Instance()->TimesLevelsPlayed = levelsPlayed;
        Open("Main_Menu_Day");
        return ui::Shows(GlobalLocalisation::GetTextOrKey("GarageWelcome.Title"));
    };
    Open("Main_Menu_Day");
    EXPECT_FALSE(invites(2));
    EXPECT_TRUE(invites(3));
    EXPECT_FALSE(invites(4));
    preferences::Delete("FTUE_GarageWelcome");
    Open("Garage");
    EXPECT_FALSE(invites(5)) << "who has been there needs none";
}

TEST_F(MenuTest, AMarkTellsOnceThatKeysAreEnoughForACar)
{
    const auto isMarked = [this](int keys) {
        ScoreManager::SetKeysBalance(keys);
        Open("Main_Menu_Day");
        return FindObject("/Menu/Garage/New")->IsActive();
    };
    const auto visit = [this] {
        EXPECT_TRUE(ui::Press("/Menu/Garage"));
        Seconds(0.5f);
    };
    EXPECT_FALSE(isMarked(0)) << "to a newcomer all cars are new";
    ScoreManager::SetBluePrintsBalance(40); // enough for a car that he then knows
    visit();
    EXPECT_FALSE(isMarked(0));
    EXPECT_TRUE(isMarked(10));
    visit();
    const auto shown = BaseGarage::Instance()->Car();
    EXPECT_TRUE(CarDeal(*shown).Sells(PriceOptions::KEYS)) << shown->CarName;
    EXPECT_FALSE(isMarked(10));
}

TEST_F(MenuTest, WhoeverIsInADifficultyMayChooseItsLessons)
{
    const auto isLocked = [](const std::string& name) {
        return FindObject("/Career/Difficulties/" + name + "/Lock")->IsActive();
    };
    Open("Campus_Menu");
    EXPECT_TRUE(isLocked("Skilled"));
    const int first = LevelDataManager::Instance()->GetFirstLevelNumberForDifficulty(CAMPUSDIFFICULTY::SKILLED);
    SelectLevel(ChapterMode::Career, first)->IsUnlocked = true; // after losses: not all before it are won
    Open("Campus_Menu");
    EXPECT_FALSE(isLocked("Skilled"));
    EXPECT_TRUE(isLocked("Seasoned"));
    EXPECT_FALSE(IsDifficultyUnlocked(CAMPUSDIFFICULTY::SKILLED)) << "the next win has yet to tell of it";
}

TEST_F(MenuTest, EachDifficultyInTheListOfLessonsLightsItsOwnTab)
{
    Open("Level_Select");
    const auto tabs = FindObject("/Menu/Difficulties")->Children();
    for (const Object* tab : tabs)
    {
        ASSERT_TRUE(ui::Press("/Menu/Difficulties/" + tab->name));
        Seconds(3);
        for (const Object* other : tabs) EXPECT_EQ(other->Get<Toggle>()->isOn, other == tab) << tab->name;
    }
}

TEST_F(MenuTest, NobodyIsOfferedASecondCarToBorrowBeforeHisNextLesson)
{
    Open("Level_Select");
    ScoreManager::SetCoinBalance(500);
    Seconds(0.5f);
    ASSERT_TRUE(ui::Press("/Menu/Car"));
    Seconds(0.5f);
    for (const char* key : {"Return", "Escape"}) // neither pays
        for (const bool isDown : {true, false}) input::SendKey(key, isDown), Seconds(0.5f);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 500);
    AnswerOffer("1 drive");
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 250);
    Open("Level_Select");
    EXPECT_FALSE(FindObject("/Menu/Car")->IsActive());
    car_turn::End(CarTurn::Tried); // the lesson is over
    Open("Level_Select");
    EXPECT_TRUE(FindObject("/Menu/Car")->IsActive());
}

TEST_F(MenuTest, NobodyBuysACarInTheListOfLessonsByOneClick)
{
    Open("Level_Select");
    ScoreManager::SetCoinBalance(30000);
    Seconds(0.5f);
    AnswerOffer("Buy for");
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 30000);
    ASSERT_TRUE(ui::Press("YesButton"));
    Seconds(0.5f);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 6000);
    EXPECT_TRUE(ui::Shows("It's yours"));
}

TEST_F(MenuTest, TabsFollowTheLanguageThatIsChosenAboveThem)
{
    using Texts = std::vector<const char*>;
    const struct
    {
        MENUSTATE tab;
        Texts german, english;
    } tabs[]{{MENUSTATE::Challenge_Menu,
              {"Schaffe Fahrstunde 4", "Sonntagspokal", "1× Werbung"},
              {"Pass lesson 4", "Sunday Cup", "See 1 ad"}},
             {MENUSTATE::Shop_Menu, {"1 Schlüssel für", "3× Werbung"}, {"1 key, for", "See 3 ads"}}};
    for (const auto& tab : tabs)
    {
        MainMenuState = tab.tab;
        Open("Main_Menu_Day");
        Seconds(0.2f);
        for (const auto& [language, texts] : {std::pair("German", tab.german), std::pair("English", tab.english)})
        {
            GlobalLocalisation::SetLanguage(language);
            Seconds(0.2f);
            for (const char* text : texts) EXPECT_TRUE(ui::Shows(text)) << text;
        }
    }
}

TEST_F(MenuTest, TheNewestScreenAnswersTheBackKeyAndHandsItBack)
{
    auto& below = CreateObject("Below").Add<Screen>();
    Object& popup = CreateObject("Above");
    auto& above = popup.Add<Screen>();
    KRVBackButtonHelper::BackButtonPressed();
    popup.SetActive(false);
    KRVBackButtonHelper::BackButtonPressed();
    EXPECT_EQ(above.asked, 1);
    EXPECT_EQ(below.asked, 1);
}

TEST_F(MenuTest, BackClosesPopupsThenLeadsToTheCareerAndToTheTitle)
{
    MainMenuState = MENUSTATE::Challenge_Menu;
    Open("Main_Menu_Day");
    Object& offer = CreateObject("Offer");
    FindObject("/Menu")->Get<MenuBackButtonFunction>()->PopupsToDisable = {offer};
    std::string steps;
    for (int i = 0; i < 3; ++i)
    {
        KRVBackButtonHelper::BackButtonPressed();
        Frames(4);
        steps += OpenScenes() + "| ";
    }
    EXPECT_EQ(steps, "Main_Menu_Day Challenge_Menu | Main_Menu_Day Campus_Menu | Intro | ");
}

TEST_F(MenuTest, ShowsThePeopleFreeOfButtons)
{
    for (const char* language : {"English", "Arabic"})
    {
        GlobalLocalisation::SetLanguage(language);
        Open("Main_Menu_Day");
        for (const char* name : {"Ben", "Anna"})
        {
            const Vector2 chest(Camera::Main()->WorldToScreen(FindObject(name)->ToWorld({0, 1.2f, 0})));
            EXPECT_TRUE(ui::ObjectsAt(chest).empty()) << name << " in " << language;
        }
    }
}
