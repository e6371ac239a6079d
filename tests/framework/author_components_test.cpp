// Components that scenes use without any code: for animators, objects, music, pictures in a language, and ways out.

#include "engine/animation/animator.h"
#include "engine/audio/audio.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/sprite_renderer.h"
#include "engine/ui/text.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/items/level_manager.h"
#include "support/game_test.h"

using namespace framework;

namespace
{
class AuthorComponents : public GameTest
{
protected:
    static bool IsShown(const char* name) { return engine::FindObject(name) != nullptr; }
    static void Click(const char* name) { engine::FindObject(name)->Get<engine::Button>()->Click(); }
};
}

TEST_F(AuthorComponents, AnAnimatorGetsItsParametersAtTheStartOrOnce)
{
    Start();
    Write("resources/Man.asset.json", R"({"type": "AnimatorController", "states": [{"name": "Rest", "next": [
        {"to": "Third", "when": "Gear = 3"}, {"to": "Open", "when": "IsOpen"}, {"to": "Waving", "when": "Wave"}]},
        {"name": "Third"}, {"name": "Open"}, {"name": "Waving"}]})");
    const std::string animator = R"("components": [{"type": "Animator", "controller": "Man"}, )";
    WriteScene("Men",
               R"({"name": "Driver", )" + animator +
                   R"({"type": "SetAnimatorStartValues", "IntValueNames": ["Gear"], "IntValueValues": [3]}]},
        {"name": "Door", )" +
                   animator +
                   R"({"type": "SetBoolOnce", "Animator": ".", "Name": "IsOpen", "Value": true, "Key": "Opened"}]},
        {"name": "Friend", )" +
                   animator + R"({"type": "SetTriggerOnce", "Animator": ".", "Trigger": "Wave", "Key": "Greeted"}]})");
    const auto state = [](const char* name) {
        return std::string(engine::FindObject(name)->Get<engine::Animator>()->State());
    };
    for (const bool isFirst : {true, false})
    {
        LoadScene("Men");
        Frames(2);
        EXPECT_EQ(state("Driver"), "Third");
        EXPECT_EQ(state("Door"), isFirst ? "Open" : "Rest");
        EXPECT_EQ(state("Friend"), isFirst ? "Waving" : "Rest");
    }
}

TEST_F(AuthorComponents, EventsShowHideAndRemoveObjectsAndStartTheLevel)
{
    Start(R"("LevelSetupMode": "Automatic")");
    const auto button = [](const std::string& name, const std::string& call) {
        return R"({"name": ")" + name + R"(", "components": [{"type": "Button", "clicked": [
            {"target": "/Box/Events", "call": "GenericCallbackFunctions.)" +
               call + R"("}]}]})";
    };
    WriteScene("Events", R"({"name": "Level", "components": [{"type": "LevelManager"}]}, {"name": "Lamp"},
        {"name": "Box", "children": [{"name": "Events",
            "components": [{"type": "GenericCallbackFunctions", "Target": "/Lamp"}]}]}, )" +
                             button("Hide", "DisableGameObject") + "," + button("Show", "EnableGameObject") + "," +
                             button("Begin", "LevelStarted") + "," + button("Remove", "DestroyGameObject"));
    LoadScene("Events");
    Click("Hide");
    EXPECT_FALSE(IsShown("Lamp"));
    Click("Show");
    EXPECT_TRUE(IsShown("Lamp"));
    Click("Begin");
    EXPECT_TRUE(LevelManager::Instance()->IsLevelRunning());
    Click("Remove");
    Frames(1);
    EXPECT_FALSE(IsShown("Lamp"));
    Click("Show"); // of what is gone: nothing
}

TEST_F(AuthorComponents, MusicPlaysWhereASceneWantsIt)
{
    GameManager& game = Start();
    engine::Sound song{1, 8000, engine::Sound::Samples(80000, 100)};
    auto& music = game.Owner().Add<engine::AudioSource>();
    music.clip = &song;
    music.loop = true;
    game.BackGroundAudioSource = music;
    music.Stop();
    WriteScene("Quiet", R"({"name": "Library", "components": [
        {"type": "StartStopBackgroundMusic", "Enable": "Stop", "Disable": "Play"}]})");
    WriteScene("Loud", R"({"name": "Fair", "components": [{"type": "StartStopBackgroundMusic"}]})");
    LoadScene("Loud");
    EXPECT_TRUE(music.IsPlaying());
    LoadScene("Quiet");
    EXPECT_FALSE(music.IsPlaying());
    engine::FindObject("Library")->SetActive(false);
    EXPECT_TRUE(music.IsPlaying());
}

TEST_F(AuthorComponents, PicturesFollowTheLanguageOnTheScreenAndInTheWorld)
{
    Write("resources/Localisation.csv", "KEY,English,French\nhello,Hello,Salut\n");
    for (const char* name : {"Stop", "Arret"})
        Write(std::string("resources/") + name + ".svg",
              R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>)");
    Start();
    GlobalLocalisation::SupportedLanguages();
    GlobalLocalisation::SetLanguage("English");
    const std::string picture =
        R"("Sprite": {"Default": "Stop", "LocalisedObjects": [{"Language": "French", "Object": "Arret"}]}}]})";
    WriteScene("Signs", R"({"name": "Icon", "components": [{"type": "Image"}, {"type": "LocaliseImage", )" + picture +
                            R"(, {"name": "Sign", "components": [{"type": "SpriteRenderer"},
                                {"type": "LocaliseSpriteRenderer", )" +
                            picture +
                            R"(, {"name": "Words", "components": [{"type": "Text", "text": "hello"},
                                {"type": "LocaliseRichText"}]})");
    LoadScene("Signs");
    const auto shown = [] {
        return std::pair(engine::FindObject("Icon")->Get<engine::Image>()->sprite.Get(),
                         engine::FindObject("Sign")->Get<engine::SpriteRenderer>()->sprite.Get());
    };
    auto* stop = engine::resources::Load<engine::Sprite>("Stop");
    auto* arret = engine::resources::Load<engine::Sprite>("Arret");
    ASSERT_NE(stop, arret);
    EXPECT_EQ(shown(), std::pair(stop, stop));
    GlobalLocalisation::SetLanguage("French");
    Frames(1);
    EXPECT_EQ(shown(), std::pair(arret, arret));
    EXPECT_EQ(engine::FindObject("Words")->Get<engine::Text>()->text, "Salut");
}

TEST_F(AuthorComponents, KeysLeadOnAlsoUnderTheNamesOfOlderScenes)
{
    Start();
    WriteScene("First", R"({"name": "Keys", "components": [
        {"type": "OnButtonLoadScene", "ButtonNames": ["Space", "Return"], "SceneName": "Second"}]})");
    WriteScene("Second", R"({"name": "Keys", "components": [{"type": "OnEscapeLoadLevel", "SceneName": "Third"}]})");
    WriteScene("Third", R"({"name": "Keys", "components": [{"type": "OnEscapeQuit"}]})");
    engine::log::Capture log;
    LoadScene("First");
    const auto press = [this](const char* key) {
        engine::input::SendKey(key, true);
        Frames(3);
        engine::input::SendKey(key, false);
        Frames(1);
        return engine::scenes::Active()->name;
    };
    EXPECT_EQ(press("Tab"), "First");
    EXPECT_EQ(press("Return"), "Second");
    EXPECT_TRUE(log.Contains("OnEscapeLoadLevel is deprecated and will be removed. Replace it with OnEscapeLoadScene"));
    EXPECT_EQ(press("Escape"), "Third");
    EXPECT_FALSE(runtime->HasQuit());
    press("Escape");
    EXPECT_TRUE(runtime->HasQuit());
}

TEST_F(AuthorComponents, WhatOnlyOlderScenesGiveIsNoMistake)
{
    engine::log::Capture log;
    Start(
        R"("LoadLevelDatafromResources": true, "SupportedLanguages": ["English"], "LevelSetupMode": "FromResources")");
    Write("resources/Level/Level_201.asset.json", R"({"type": "Level", "group": "Tough"})");
    WriteScene("Old", R"({"name": "Level", "components": [
        {"type": "LevelGameItemContext", "Context": {"ContextMode": "ByNumber", "Number": 2, "ReactToChanges": false}}]})");
    LoadScene("Old");
    EXPECT_EQ(engine::resources::Load<Level>("Level/Level_201")->group, framework::Group::Tough);
    for (const auto& line : log.Lines()) ADD_FAILURE() << line.text;
}

TEST_F(AuthorComponents, ScenesMadeForANetworkWorkWithoutOne)
{
    Start();
    WriteScene("Social", R"({"name": "Friends"}, {"name": "Login"},
        {"name": "Guard", "components": [
            {"type": "EnableIfFacebookSDK", "ConditionMetGameObject": "/Friends", "ConditionNotMetGameObject": "/Login"},
            {"type": "EnableIfPermissionsGranted", "PermissionUserFriends": true, "ConditionMetGameObject": "/Friends"},
            {"type": "EnableIfUserDataLoaded", "ConditionMetGameObject": "/Friends"},
            {"type": "AdMobManager", "Adverts": {"Birthday": "1990-02-28", "KeyWords": ["cars"]}}, {"type": "ShowHideAdvert"}]},
        {"name": "Invite", "components": [{"type": "Button"}, {"type": "OnButtonClickAppRequest"}]},
        {"name": "Share", "components": [{"type": "Button"}, {"type": "OnButtonClickShareLink"}]})");
    engine::log::Capture log;
    LoadScene("Social");
    EXPECT_FALSE(IsShown("Friends"));
    EXPECT_TRUE(IsShown("Login"));
    EXPECT_TRUE(log.Lines().empty());
    for (const char* name : {"Invite", "Share"}) Click(name);
    EXPECT_TRUE(log.Contains("OnButtonClickAppRequest only works if you enable and setup the Facebook SDK"));
    EXPECT_TRUE(log.Contains("OnButtonClickShareLink only works if you enable and setup the Facebook SDK"));
}

TEST_F(AuthorComponents, AGreetingComesOnceAndItsContentShowsTheButton)
{
    Start();
    Write("resources/Dialog/Hello.template.json",
          R"({"name": "Hello", "components": [{"type": "Box"}, {"type": "DialogInstance"}],
        "children": [{"name": "Panel", "children": [
            {"name": "Content", "components": [{"type": "DialogCallbackShowButtons"}]}, {"name": "OkButton", "active": false}]}]})");
    WriteScene("Greeting", R"({"name": "Dialogs", "components": [{"type": "Canvas"}, {"type": "DialogManager"},
        {"type": "ShowDialogOnce", "DialogKey": "Hello", "PrefabName": "Hello"}]})");
    LoadScene("Greeting");
    ASSERT_EQ(DialogManager::Count(), 1);
    EXPECT_TRUE(engine::CallOperation(*engine::FindObject("Content")->Components()[0], "ShowDialogButtons"));
    EXPECT_TRUE(IsShown("OkButton"));
    LoadScene("Greeting");
    EXPECT_EQ(DialogManager::Count(), 0);
}

TEST_F(AuthorComponents, AFieldOfCoinsToCollect)
{
    Write("resources/Coin.template.json", R"({"name": "Coin"})");
    Start(R"("LevelSetupMode": "Automatic")");
    WriteScene("Field", R"({"name": "Eye", "tag": "MainCamera", "position": [0, 0, -10],
            "components": [{"type": "Camera", "orthographic": true}]},
        {"name": "Level", "components": [{"type": "LevelManager", "AutoStart": true}]},
        {"name": "Coins", "components": [{"type": "SpawnCoins", "CoinsPrefab": "template:Coin"}]},
        {"name": "Player", "components": [{"type": "Movement"}]})");
    LoadScene("Field");
    const auto& coins = engine::FindObject("Coins")->Children();
    ASSERT_EQ(coins.size(), 20u);
    for (const auto* coin : coins) EXPECT_LE(std::abs(coin->Position().y), 3) << "two metres from the picture's edge";
    EXPECT_NE(coins[0]->Position(), coins[1]->Position());
    engine::input::SendKey("Right", true);
    engine::input::SendKey("Up", true);
    Frames(11);
    const auto place = engine::FindObject("Player")->Position();
    EXPECT_NEAR(place.x, 1, 0.11f);
    EXPECT_EQ(place.y, 0) << "right comes before up";
}
