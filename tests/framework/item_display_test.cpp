// Components that show what game items have, and the numbers, stars and lives of the player.

#include "economy/score_manager.h"
#include "engine/ui/image.h"
#include "engine/ui/sprite_renderer.h"
#include "engine/ui/text.h"
#include "framework/display/gradient_background.h"
#include "framework/item_display/show_value_animated.h"
#include "framework/items/level_manager.h"
#include "support/game_test.h"

using namespace framework;
using engine::Object;

namespace
{

// The constructor writes counters and texts and starts a game with automatic levels. A test then
// passes objects as JSON to Show(), changes levels, player or coins through the game's own
// objects, lets frames pass and reads what the components made of it. Values that a component
// should find at its start have to be set before Show(), and files before the Start() or Show()
// that reads them.
class ItemDisplayTest : public GameTest
{
protected:
    ItemDisplayTest()
    {
        // "Fuel" has a maximum of 10, which makes the shares in the tests easy to follow: an
        // amount of 5 is 50% or a fill of 0.5.
        Write("resources/GameConfiguration.asset.json", R"({"type": "GameConfiguration",
            "PlayerCounterConfiguration": [{"Name": "Coins", "Save": "Always"}, {"Name": "Lives", "IntDefault": 3},
                {"Name": "Health", "CounterType": "Float", "FloatMaximum": 1, "FloatDefault": 1}],
            "LevelCounterConfiguration": [{"Name": "Coins"}, {"Name": "Score"}, {"Name": "Fuel", "IntMaximum": 10},
                {"Name": "Distance", "CounterType": "Float"}, {"Name": "Progress", "CounterType": "Float"}]})");
        Write("resources/Localisation.csv", "KEY,English,German\nCoins,{0} coins,{0} Münzen\nL2.Name,Bridge,Brücke\n");
        // Texts of an earlier test are dropped, and the language is chosen after Start(), so each
        // test begins in English.
        GlobalLocalisation::Clear();
        Start(R"("LevelSetupMode": "Automatic")");
        GlobalLocalisation::SetLanguage("English");
    }

    void Show(const std::string& objects)
    {
        // Takes one or more JSON objects separated by commas, without brackets around them. A
        // second call writes the same scene again with the new objects.
        WriteScene("Shown", objects);
        LoadScene("Shown");
    }
    static std::string Text(const char* object) { return engine::FindObject(object)->Get<engine::Text>()->text; }
    static Level& LevelOf(int number) { return *GameManager::Instance()->Levels->GetItem(number); }
    static Player& CurrentPlayer() { return *GameManager::Instance()->GetPlayer(); }
    // Gives one sign for each icon in order, judged by the icon's first child, so every icon
    // template needs such a child for the part it switches. "--+" means that just the third one is
    // lit.
    static std::string Active(const char* parent)
    {
        std::string names;
        for (Object* child : engine::FindObject(parent)->Children())
            names += child->Children()[0]->IsActive() ? '+' : '-';
        return names;
    }
};

// "Name": an object with a text and one more component.
std::string TextWith(const std::string& name, const std::string& component)
{
    // `component` is the inside of a JSON object without its braces. The result has no comma at
    // the end, so callers put one between two objects.
    return "{\"name\": \"" + name + "\", \"components\": [{\"type\": \"Text\"}, {" + component + "}]}";
}

}

TEST_F(ItemDisplayTest, TextsFollowTheSelectionAndTheLanguage)
{
    // The doubled backslash leaves a backslash and an n in the text after the JSON is read, and
    // the component has to turn these into a line break. {0} is the number, {1} the name in
    // capitals and {3} the price.
    Show(TextWith("Info", R"("type": "ShowLevelInfo", "Text": "{0}\\n{1} {3}")") + "," +
         TextWith("Fifth",
                  R"("type": "ShowLevelInfo", "Text": "{0}", "Context": {"ContextMode": "ByNumber", "Number": 5})"));
    // Set before the level is selected, because the selection is what brings the text up to date
    // here; no frame passes before it is read.
    LevelOf(2).ValueToUnlock = 7;
    GameManager::Instance()->Levels->SetSelected(2);
    EXPECT_EQ(Text("Info"), "2\nBRIDGE 7");
    // A context by number stays with its level, whatever is selected.
    EXPECT_EQ(Text("Fifth"), "5");
    GlobalLocalisation::SetLanguage("German");
    Frames(1);
    EXPECT_EQ(Text("Info"), "2\nBRÜCKE 7");
}

TEST_F(ItemDisplayTest, CountersShowInTextsFillsAndColours)
{
    // {0} is the amount, {5} the maximum, {6} the percentage and {1} the best amount so far.
    Show(TextWith("Fuel", R"("type": "ShowLevelCounter", "Counter": "Fuel", "Text": "{0} of {5}, {6}%, best {1}")") +
         "," + TextWith("Distance", R"("type": "ShowLevelCounter", "Counter": "Distance", "Text": "")") + "," +
         TextWith("Colour", R"("type": "SetColorFromCounter", "GameItemType": "Level", "Counter": "Fuel",
                               "Gradient": ["#000000", "#ff0000", "#ffffff"])") +
         R"(,
         {"name": "Gauge", "components": [{"type": "Image"},
            {"type": "SetImageFillFromCounter", "GameItemType": "Level", "Counter": "Fuel"}]})");
    // First 8 and then 5, so that the best amount and the present one differ: "5 of 10, 50%, best
    // 8".
    LevelOf(1).GetCounter("Fuel")->Set(8);
    LevelOf(1).GetCounter("Fuel")->Set(5);
    LevelOf(1).GetCounter("Distance")->Set(1234.5f);
    LevelOf(3).GetCounter("Fuel")->Set(2); // nobody shows it yet
    Frames(1);
    EXPECT_EQ(Text("Fuel"), "5 of 10, 50%, best 8");
    // A float counter is written with a separator for thousands and two decimals.
    EXPECT_EQ(Text("Distance"), "1,234.50");
    EXPECT_EQ(engine::FindObject("Gauge")->Get<engine::Image>()->fillAmount, 0.5f);
    // Without "Places" the three colours are spread evenly over 0, 0.5 and 1. An amount of 5 out
    // of 10 falls on the middle one, pure red.
    EXPECT_EQ(engine::FindObject("Colour")->Get<engine::Text>()->color, engine::Color(1, 0, 0, 1));

    // Level 3 got its 2 while level 1 was on show, so the text must fetch the amount on the change
    // and not wait for the next one.
    GameManager::Instance()->Levels->SetSelected(3);
    EXPECT_EQ(Text("Fuel"), "2 of 10, 20%, best 2");
    // Level 1 is no longer selected, so its 9 must not turn up in the text.
    LevelOf(1).GetCounter("Fuel")->Set(9);
    LevelOf(3).GetCounter("Fuel")->Set(3);
    Object& hidden = *engine::FindObject("Fuel");
    // The frame in which the change would be shown passes while the object is inactive. It must
    // catch up as soon as it is active again, without another frame.
    hidden.SetActive(false);
    Frames(1);
    hidden.SetActive(true);
    EXPECT_EQ(Text("Fuel"), "3 of 10, 30%, best 3");
}

TEST_F(ItemDisplayTest, ColoursOfACounterLieWhereTheySay)
{
    // Two components with different gradients share one object, and each may colour just its own
    // target: one the image, the other the sprite renderer. The text is there to show that it is
    // left alone.
    Show(R"({"name": "Lamp", "components": [{"type": "Image"}, {"type": "Text"}, {"type": "SpriteRenderer"},
        {"type": "SetImageColorFromCounter", "GameItemType": "Level", "Counter": "Fuel",
         "Gradient": ["#ff0000", "#000000", "#00ff00"], "Places": [0.2, 0.4, 0.9]},
        {"type": "SetSpriteRendererColorFromCounter", "GameItemType": "Level", "Counter": "Fuel",
         "Gradient": ["#0000ff"]}]})");
    const Object& lamp = *engine::FindObject("Lamp");
    const engine::Color before = lamp.Get<engine::Text>()->color;
    // The colours lie at 0.2, 0.4 and 0.9 of the maximum of 10. Fuel 1 is 0.1, before the first
    // place, and stays red; 3 is 0.3, halfway from red to black; 4 is black itself; 10 is past the
    // last place and stays green.
    for (const auto& [fuel, expected] :
         {std::pair(1, engine::Color(1, 0, 0, 1)), std::pair(3, engine::Color(0.5f, 0, 0, 1)),
          std::pair(4, engine::Color(0, 0, 0, 1)), std::pair(10, engine::Color(0, 1, 0, 1))})
    {
        LevelOf(1).GetCounter("Fuel")->Set(fuel);
        Frames(1);
        const engine::Color shown = lamp.Get<engine::Image>()->color;
        EXPECT_NEAR(shown.r, expected.r, 0.01f) << fuel;
        EXPECT_NEAR(shown.g, expected.g, 0.01f) << fuel;
    }
    // A gradient of a single colour gives that colour for any amount.
    EXPECT_EQ(lamp.Get<engine::SpriteRenderer>()->color, engine::Color(0, 0, 1, 1));
    EXPECT_EQ(lamp.Get<engine::Text>()->color, before);
}

TEST_F(ItemDisplayTest, CountersAreSetAtTheStartAndChangeWhileTheLevelRuns)
{
    // An amount from before the scene, which SetCounter has to replace with its 9.
    LevelOf(1).GetCounter("Fuel")->Set(3);
    Show(R"({"name": "Level", "components": [{"type": "LevelManager"},
        {"type": "SetCounter", "GameItemType": "Level", "Counter": "Fuel", "UseDefaultAmount": false, "IntAmount": 9},
        {"type": "ChangeCounterOverTime", "GameItemType": "Level", "Counter": "Fuel", "IntAmount": -2},
        {"type": "ChangeCounterOverTime", "GameItemType": "Level", "Counter": "Distance", "FloatAmount": 10}]})");
    // The level has not been started yet, so a second passes without any change.
    Seconds(1);
    EXPECT_EQ(LevelOf(1).GetCounter("Fuel")->IntAmount(), 9);
    LevelManager::Instance()->StartLevel();
    Seconds(2.1f);
    // Whole numbers change in full steps of a second: two steps of -2 take 9 to 5, and the
    // remaining 0.1 seconds do nothing yet.
    EXPECT_EQ(LevelOf(1).GetCounter("Fuel")->IntAmount(), 5);
    // A float runs on smoothly: 10 a second for 2.1 seconds make 21, with some room for the length
    // of a frame.
    EXPECT_NEAR(LevelOf(1).GetCounter("Distance")->FloatAmount(), 21, 0.3f);

    // Begins before the scene is loaded, so an error during loading is counted too.
    engine::log::Capture log;
    // No counter has this name. As the component does not wait for a running level, it would meet
    // the problem again in each of the five frames.
    Show(R"({"name": "Typo", "components": [
        {"type": "ChangeCounterOverTime", "GameItemType": "Level", "Counter": "Feul", "OnlyWhenLevelRunning": false}]})");
    Frames(5);
    EXPECT_EQ(log.Count(engine::log::Level::Error), 1); // not one in every frame
}

TEST_F(ItemDisplayTest, PicturesObjectsAndPlacesComeFromTheItem)
{
    Write("resources/Flag.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>)");
    Write("resources/Car.template.json", R"({"name": "Car"})");
    // Level 1 alone gets a sprite, a prefab and variables. Level 2 has no file and stands for the
    // case where nothing is found.
    Write("resources/Level/Level_1.asset.json", R"({"type": "Level",
        "LocalisableSprites": [{"Type": "SelectionMenu", "Object": {"Default": "Flag"}}],
        "LocalisablePrefabs": [{"Type": "InGame", "Object": {"Default": "template:Car"}}],
        "Variables": {"Vector3Variables": [{"Tag": "Start", "DefaultValue": [1, 2, 3]}],
                      "ColorVariables": [{"Tag": "Dusk", "DefaultValue": "#ff0000"}]}})");
    // Replaces the game that the constructor started, whose levels were automatic and not read
    // from files.
    Start(R"("LevelSetupMode": "FromResources", "NumberOfAutoCreatedLevels": 2)");
    Show(
        R"({"name": "Picture", "components": [{"type": "Image"}, {"type": "SetImageToLevelSprite", "SpriteType": "SelectionMenu"}]},
        {"name": "Hidden", "components": [{"type": "Image"},
            {"type": "SetImageToLevelSprite", "HideWithoutSprite": true, "Context": {"ContextMode": "ByNumber", "Number": 2}}]},
        {"name": "Sign", "components": [{"type": "SpriteRenderer"}, {"type": "SetSpriteRendererToLevelSprite", "SpriteType": "SelectionMenu"}]},
        {"name": "Bare", "components": [{"type": "Image"}, {"type": "SetImageToLevelSpriteX", "Context": {"ContextMode": "ByNumber", "Number": 2}}]},
        {"name": "Stand", "components": [{"type": "ShowLevelPrefab", "PrefabType": "InGame",
            "GameObjectToGameObjectAnimation": {"AnimationMode": "Animated", "TransitionOrder": "Parallel"}}]},
        {"name": "Line", "components": [{"type": "SetPositionFromLevelVariable", "Tag": "Start"}]},
        {"name": "Tower", "position": [9, 0, 0], "rotation": [0, 90, 0], "children": [{"name": "Top", "components": [
            {"type": "SetPositionFromLevelVariable", "Tag": "Start", "PositionMode": "Local"},
            {"type": "SetRotationFromLevelVariable", "Tag": "Start", "RotationMode": "Local"},
            {"type": "SetScaleFromLevelVariable", "Tag": "Start"}]}]},
        {"name": "Sky", "components": [{"type": "Camera"}, {"type": "GradientBackground"},
            {"type": "SetGradientBackgroundFromLevelVariable", "TagTopColor": "Dusk", "TagBottomColor": "Dawn"}]},
        {"name": "Made", "components": [{"type": "InstantiateLevelPrefab", "PrefabType": "InGame"}]})");
    EXPECT_TRUE(engine::FindObject("Picture")->Get<engine::Image>()->sprite);
    // FindObject() passes over inactive objects, so nothing found means that the component has
    // hidden its object.
    EXPECT_FALSE(engine::FindObject("Hidden"));
    // Hides itself without being told to by "HideWithoutSprite".
    EXPECT_FALSE(engine::FindObject("Bare"));
    EXPECT_TRUE(engine::FindObject("Sign")->Get<engine::SpriteRenderer>()->sprite);
    Object& line = *engine::FindObject("Line");
    EXPECT_EQ(line.Position(), engine::Vector3(1, 2, 3));
    line.SetPosition({4, 0, 0});
    // Components that show localised things react to a new language, but a position must not be
    // set a second time because of it.
    GlobalLocalisation::SetLanguage("German");
    Frames(1);
    EXPECT_EQ(line.Position(), engine::Vector3(4, 0, 0)) << "what has moved on stays there";
    EXPECT_EQ(engine::FindObject("Made")->Children().size(), 1u);
    // Its parent is moved by 9 and turned by 90 degrees, so the values come out as 1, 2, 3 only if
    // they are applied locally. The small tolerance allows for angles that pass through a
    // rotation.
    const Object& top = *engine::FindObject("Top");
    for (const engine::Vector3& value : {top.LocalPosition(), top.LocalAngles(), top.LocalScale()})
        EXPECT_LT(glm::distance(value, engine::Vector3(1, 2, 3)), 0.01f);
    const auto& sky = *engine::FindObject("Sky")->Get<GradientBackground>();
    EXPECT_EQ(sky.TopColor, engine::Color(1, 0, 0, 1));
    EXPECT_EQ(sky.BottomColor, engine::Color()) << "no level names this one";

    const Object& stand = *engine::FindObject("Stand");
    // Goes from level to level twice, since level 1 has a prefab and level 2 has none. The count
    // of children must stay at 1: the car is switched off and on again, not made anew on each
    // return.
    for (int level : {2, 1, 2, 1})
    {
        GameManager::Instance()->Levels->SetSelected(level);
        ASSERT_EQ(stand.Children().size(), 1u);
        EXPECT_EQ(stand.Children()[0]->IsActive(), level == 1);
    }
}

TEST_F(ItemDisplayTest, ChangedAmountsAreAnimated)
{
    // A new number shows after 0.1 seconds, and another may follow after 0.2.
    Write("resources/Pop.asset.json", R"({"type": "AnimatorController", "states": [
        {"name": "Rest", "next": [{"to": "Up", "when": "Increased"}, {"to": "Down", "when": "Decreased"}]},
        {"name": "Up", "notices": [{"at": 0.1, "call": "ShowValueAnimated.UpdateDisplay"},
            {"at": 0.2, "call": "ShowValueAnimated.UpdateCompleted"}], "next": [{"to": "Rest"}]},
        {"name": "Down", "length": 1}]})");
    // Makes an object that is named after its update mode, so both modes run side by side in one
    // scene with the same animation.
    auto display = [](const std::string& mode) {
        return R"({"name": ")" + mode +
               R"(", "components": [{"type": "Text"}, {"type": "Animator", "controller": "Pop"},
            {"type": "ShowCoins", "LocalisationKey": "Coins", "Animator": ".", "UpdateMode": ")" +
               mode + "\"}]}";
    };
    // The balance is there before the objects, so 5 is shown at the start without an animation.
    ScoreManager::SetCoinBalance(5);
    Show(display("Queued") + "," + display("Aggregated") + "," + TextWith("Plain", R"("type": "ShowCoins")"));
    EXPECT_EQ(Text("Queued"), "5 coins");
    ScoreManager::SetCoinBalance(7);
    Frames(2);
    // The change to 7 is still being animated when 8 and 9 arrive, which is where the two modes
    // part.
    ScoreManager::SetCoinBalance(8);
    ScoreManager::SetCoinBalance(9); // in the same frame
    Frames(2);
    // Without an animator the text is simply up to date.
    EXPECT_EQ(Text("Plain"), "9");
    std::vector<std::string> queued, aggregated;
    for (int i = 0; i < 50; ++i)
    {
        Frames(1);
        // Notes a text only when it differs from the last one, so the lists hold the sequence of
        // values and not one entry for each frame.
        if (queued.empty() || queued.back() != Text("Queued")) queued.push_back(Text("Queued"));
        if (aggregated.empty() || aggregated.back() != Text("Aggregated")) aggregated.push_back(Text("Aggregated"));
    }
    // Queued animates every value in turn. Aggregated reads the balance when its animation calls
    // for the display, and by then it is 9, so 7 and 8 never appear.
    EXPECT_EQ(queued, (std::vector<std::string>{"5 coins", "7 coins", "8 coins", "9 coins"}));
    EXPECT_EQ(aggregated, (std::vector<std::string>{"5 coins", "9 coins"}));
    // A new language changes the text without a new amount, so it cannot depend on an animation
    // being started.
    GlobalLocalisation::SetLanguage("German");
    Frames(1);
    EXPECT_EQ(Text("Queued"), "9 Münzen");
}

TEST_F(ItemDisplayTest, TheTimeRunsUpOrDownToItsLimit)
{
    // Set before Show(), because the level starts by itself and the clock takes its limit from
    // here.
    LevelOf(1).TimeTarget = 2.9f;
    Show(R"({"name": "Level", "components": [{"type": "LevelManager", "AutoStart": true}]},)" +
         TextWith("Left", R"("type": "TimeRemaining", "CounterMode": "Down", "LimitFromLevelTimeTarget": true)") + "," +
         TextWith("Gone", R"("type": "TimeRemaining", "Limit": 3)"));
    Seconds(1.1f);
    // Seconds are cut off, not rounded: 2.9 - 1.1 leaves 1.8, which reads "1", just like the 1.1
    // that have gone by.
    EXPECT_EQ(Text("Left") + " " + Text("Gone"), "1 1");
    Seconds(4);
    // After 5.1 seconds both have passed their limits and must stand still at 0 and 3, neither
    // going below nor beyond.
    EXPECT_EQ(Text("Left") + " " + Text("Gone"), "0 3");
}

TEST_F(ItemDisplayTest, CoinsWinStarsThatStay)
{
    Write("resources/Star.template.json", R"({"name": "Star", "components": [
        {"type": "EnableBasedUponNumberOfStarsWon", "ConditionMetGameObject": "Won"}], "children": [{"name": "Won"}]})");
    // Bit 2 is the third star, won before the level is shown, hence "--+".
    LevelOf(1).SetStarsWon(0b100);
    Show(R"({"name": "Level", "components": [{"type": "LevelManager"}, {"type": "StarsWonHandlerCoins"}]},
        {"name": "Stars", "components": [{"type": "CreateStarIcons", "Prefab": "template:Star"}]})");
    Frames(1);
    EXPECT_EQ(Active("Stars"), "--+");
    LevelOf(1).SetCoins(10);
    Frames(2);
    // Ten coins win the first star, which is added to the third one and does not replace it.
    EXPECT_EQ(Active("Stars"), "+-+");
    LevelOf(1).SetCoins(0);
    Frames(2);
    // A star once won stays, even if the coins that won it are gone.
    EXPECT_EQ(Active("Stars"), "+-+");
    GameManager::Instance()->Levels->SetSelected(2);
    Frames(1);
    // Another level has its own stars, so the icons must follow the selection.
    EXPECT_EQ(Active("Stars"), "---");
}

TEST_F(ItemDisplayTest, LostHealthCostsALife)
{
    Write("resources/Heart.template.json", R"({"name": "Heart", "components": [
        {"type": "EnableBasedUponNumberOfLives", "ConditionMetGameObject": "Full"}], "children": [{"name": "Full"}]})");
    // Two lives are set in place of the default of three, so the last heart starts empty. The
    // rules sit on one object: health at zero takes a life, and a lost life switches on "Ouch" for
    // half a second.
    Show(R"({"name": "Hearts", "components": [{"type": "CreateLivesIcons", "Prefab": "template:Heart"}]},
        {"name": "Rules", "components": [{"type": "SetLives", "UseGlobalLifeCount": false, "Lives": 2}, {"type": "SetHealth", "Health": 1},
            {"type": "DecreaseLivesWhenHealthIsZero"}, {"type": "OnLifeLostEnableGameobject", "Target": "/Ouch", "DisableDelay": 0.5}]},
        {"name": "Ouch", "active": false},
        {"name": "Bar", "components": [{"type": "Image"}, {"type": "ShowHealthImage", "HealthTintFull": "#00ff00",
            "HealthTintEmpty": "#ff0000"}]})");
    Seconds(1);
    EXPECT_EQ(Active("Hearts"), "++-");
    CurrentPlayer().SetHealth(0.5f);
    Frames(1);
    const auto& bar = *engine::FindObject("Bar")->Get<engine::Image>();
    EXPECT_EQ(bar.fillAmount, 0.5f);
    // A plain mixture of red and green at the middle would be 0.5 and 0.5, a sum of 1. Yellow has
    // both near 1, a sum close to 2.
    EXPECT_GT(bar.color.r + bar.color.g, 1.9f); // yellow, not the brown between red and green

    Object& hearts = *engine::FindObject("Hearts");
    // The life is lost while the hearts are inactive, so they have to show the right number as
    // soon as they return, without a frame.
    hearts.SetActive(false);
    CurrentPlayer().SetHealth(0);
    Frames(3);
    hearts.SetActive(true);
    EXPECT_EQ(Active("Hearts"), "+--");
    // A life was left, so the health is filled up again and the game can go on.
    EXPECT_EQ(CurrentPlayer().Health(), 1);
    EXPECT_TRUE(engine::FindObject("Ouch"));
    // A little more than the delay of 0.5 seconds, after which the object is switched off again.
    Seconds(0.6f);
    EXPECT_FALSE(engine::FindObject("Ouch"));

    CurrentPlayer().SetHealth(0);
    Frames(3);
    EXPECT_EQ(CurrentPlayer().Lives(), 0);
    // The last life is gone, and so the health is not filled up any more but stays at 0.
    EXPECT_EQ(CurrentPlayer().Health(), 0);
}
