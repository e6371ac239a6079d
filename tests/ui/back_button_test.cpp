// The way back from what lies over another screen.

#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/input/input.h"
#include "engine/ui/backdrop.h"
#include "services/firebase_initialize.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"
#include "ui/navigation/back_button.h"

using namespace KRVGameConstants;

namespace
{

class BackButtonTest : public AssetTest
{
protected:
    BackButtonTest()
    {
        for (const auto& [scene, handler] :
             {std::pair("Main_Menu_Day", "MenuBackButtonFunction"), std::pair("Campus_Menu", "KRVBackButtonHelper"),
              std::pair("GameOver", "BackButtonFunction"), std::pair("InterimScreen", "BackButtonFunction"),
              std::pair("Intro", "BackButtonFunction"), std::pair("RaceEnd", "BackButtonFunction"),
              std::pair("Garage", "BackButtonFunction"), std::pair("Rewards", "RewardBackButtonFunction"),
              std::pair("Shop_Menu", "ShopBackButtonFunction"), std::pair("Settings", "SettingsBackButtonFunction")})
            WriteScene(scene, fmt::format(R"({{"name": "Back", "components": [{{"type": "{}"}}]}})", handler));
    }

    std::string OpenScenes() const
    {
        std::string names;
        for (const Scene* scene : scenes::All()) names += scene->name + " ";
        return names;
    }

    ScriptedServices services;
};

}

TEST_F(BackButtonTest, ClosesWhatLiesOnTopAndThenTheScreenBelow)
{
    const struct
    {
        std::vector<const char*> open;
        const char *afterOne, *source, *afterTwo; // with what statistics are told of the first
    } cases[] = {
        {{"GameOver", "Rewards"}, "GameOver ", "levelend", "Main_Menu_Day "},
        {{"InterimScreen", "Rewards"}, "InterimScreen ", "rewards", "Main_Menu_Day "},
        {{"RaceEnd", "Rewards"}, "RaceEnd ", "rewards", "Main_Menu_Day "},
        {{"GameOver", "Shop_Menu"}, "GameOver ", "store", "Main_Menu_Day "},
        {{"Garage", "Shop_Menu"}, "Garage ", "store", "Garage "},
        {{"InterimScreen", "Settings"}, "InterimScreen ", "settings", "Main_Menu_Day "},
        {{"Settings"}, "Main_Menu_Day ", "settings", "Main_Menu_Day "},
        {{"Main_Menu_Day", "Campus_Menu", "Settings"}, "Main_Menu_Day Campus_Menu ", "settings", "Intro "},
    };
    for (const auto& c : cases)
    {
        Restart();
        KRVFirebaseInitialize::FirebaseDependenciesChecked = true;
        PreviousScene = CurrentScene = "";
        LoadScene("Campus_Menu"); // brings the listener to the key
        LoadScene(c.open[0]);
        for (size_t i = 1; i < c.open.size(); ++i) scenes::Add(c.open[i]);
        Frames(2);
        const std::string before = OpenScenes();
        KRVBackButtonHelper::BackButtonPressed();
        Frames(2);
        EXPECT_EQ(OpenScenes(), c.afterOne) << before;
        EXPECT_EQ(services.analytics.Last("tap_screen_button").Text("source"), c.source) << before;
        if (OpenScenes() != c.afterTwo) KRVBackButtonHelper::BackButtonPressed();
        Frames(2);
        EXPECT_EQ(OpenScenes(), c.afterTwo) << before;
    }
}

TEST_F(BackButtonTest, TheKeyWaitsForWhatLiesOverTheScreen)
{
    LoadScene("Campus_Menu");
    LoadScene("InterimScreen");
    Frames(2);
    const Ref<Object> advert = CreateObject("Advert");
    advert->Add<Backdrop>();
    for (const char* open : {"InterimScreen ", "Main_Menu_Day "})
    {
        Seconds(0.4f); // what has just appeared ignores it, too
        input::SendKey("Escape", true);
        Frames(2);
        input::SendKey("Escape", false);
        Frames(2);
        EXPECT_EQ(OpenScenes(), open);
        Destroy(advert.Get());
        Frames(1);
    }
}

TEST_F(BackButtonTest, TheStoreOverTheMenuLeadsBackToTheTabOfTheChapter)
{
    for (const auto& [chapter, tab] : {std::pair(ChapterMode::Career, MENUSTATE::Campus_Menu),
                                       std::pair(ChapterMode::FreeDrive, MENUSTATE::FreeDrive_Menu)})
    {
        LoadScene("Main_Menu_Day");
        scenes::Add("Shop_Menu");
        Frames(2);
        CreateObject("Screen").Add<BackButtonFunction>();
        MainMenuState = MENUSTATE::Shop_Menu;
        chapterMode = chapter;
        KRVBackButtonHelper::BackButtonPressed();
        Frames(2);
        EXPECT_EQ(OpenScenes(), "Main_Menu_Day ");
        EXPECT_EQ(MainMenuState, tab);
    }
}
