// The level selects of the older game.

#include "core/state/progress.h"
#include "engine/core/text.h"
#include "engine/net/http.h"
#include "engine/render/light.h"
#include "engine/storage/files.h"
#include "engine/ui/interface.h"
#include "levels/level_data_manager.h"
#include "older/levels/level_buttons.h"
#include "older/levels/level_select.h"
#include "older/levels/level_selection_anim.h"
#include "older/levels/older_progress.h"
#include "races/challenge_data.h"
#include "support/engine_test.h"
#include "ui/navigation/back_button.h"

namespace
{

class OlderSelectTest : public EngineTest
{
protected:
    void Open(const char* scene)
    {
        preferences::SetInt("currentDay", 30); // no gifts
        scenes::Load(scene);
        Seconds(1.2f); // the buttons come one after the other
    }
    // The two frames let the press take effect before the test looks at the result.
    void Press(const std::string& element)
    {
        EXPECT_TRUE(ui::Press("/Select/" + element)) << element;
        Frames(2);
    }
    // The button is found by its name alone, whichever page it is on, and it must be in the scene.
    static Object& Level(int number) { return *FindObject(fmt::format("Level_{}", number)); }
    static std::string Look(int number) // of a level's button
    {
        Object& button = Level(number);
        std::string look = button.Get<Button>()->interactable ? "open" : "locked";
        // The lock has to be shown exactly when the button can't be pressed. An open button with a
        // visible lock, or a locked one without, gets the remark and so fails the comparison.
        if (!button.Find("lock")->IsActive() != button.Get<Button>()->interactable) look += ", with a wrong lock";
        const auto* won = resources::Load<Sprite>("UI/Icons/Star");
        // A star counts as won when its image uses the very sprite that is loaded here, so
        // "open**" stands for two won stars.
        for (const Image* star : button.Find("Stars")->GetAllInChildren<Image>())
            if (star->sprite == won) look += "*";
        return look;
    }
};

}

TEST_F(OlderSelectTest, ButtonsKnowHowFarThePlayerIs)
{
    // The progress is one more than the stars: 2 gives "open*" and 4 gives "open***". Level 4 has
    // none and stays locked, while level 1 is open without an entry.
    for (const auto& [level, reached] : {std::pair(2, 1), std::pair(3, 2), std::pair(7, 3), std::pair(8, 4)})
        older_progress::Of(level) = reached;
    Open("LevelSelect");
    for (const auto& [level, look] : {std::pair(1, "open"), std::pair(2, "open"), std::pair(3, "open*"),
                                      std::pair(4, "locked"), std::pair(7, "open**"), std::pair(8, "open***")})
        EXPECT_EQ(Look(level), look) << level;
    EXPECT_EQ(Level(2).Get<Animator>()->State(), "pingpong") << "it is to be played next";

    for (const auto& [level, reached] : {std::pair(31, 1), std::pair(44, 3)}) older_progress::Of(level) = reached;
    Open("LevelSelect_fog");
    EXPECT_EQ(Look(31), "open");
    // In this scene it is the animator being enabled that marks a level: 31 is open without stars
    // and moves, 44 has two stars and keeps still.
    EXPECT_TRUE(Level(31).Get<Animator>()->IsEnabled());
    EXPECT_EQ(Look(44), "open**");
    EXPECT_FALSE(Level(44).Get<Animator>()->IsEnabled());
    EXPECT_EQ(Look(90), "locked");
}

TEST_F(OlderSelectTest, PagesSlideAndAreRemembered)
{
    Open("LevelSelect_night"); // 18 levels
    auto& pager = *FindObject("/Select/Pages")->Get<LevelSelectionAnim>();
    ASSERT_EQ(pager.panels.size(), 2);
    const auto shown = [&] { return std::pair(pager.panels[0]->IsActive(), pager.panels[1]->IsActive()); };
    EXPECT_FALSE(pager.left->interactable);
    Press("Right");
    Press("Left"); // while it still slides
    // The second tap has already set the goal back to page 0 while page 1 is still the current
    // one. A second later the pager has gone back by itself.
    EXPECT_EQ(std::pair(pager.panelNum, pager.currentPanel), std::pair(0, 1));
    Seconds(1);
    EXPECT_EQ(shown(), std::pair(true, false)) << "no tap is lost";
    Press("Right");
    Seconds(0.5f);
    EXPECT_EQ(shown(), std::pair(false, true));
    EXPECT_FALSE(pager.right->interactable);

    // Without a flag the key is plain "status". The flags are then set from the last to the first,
    // and each new one has to win over those set before: index 8 gives "status10", index 0 gives
    // "status2".
    pager.isBasement = false;
    EXPECT_EQ(pager.Page().Key(), "status");
    bool* worlds[]{&pager.isBasement,  &pager.isCartest,  &pager.isCity,     &pager.isSnow,    &pager.isRain,
                   &pager.isRoadSigns, &pager.isNewCity1, &pager.isNewCity2, &pager.isNewCity3};
    for (int world = 8; world >= 0; --world) // the first one counts
    {
        *worlds[world] = true;
        EXPECT_EQ(pager.Page().Key(), fmt::format("status{}", world + 2));
    }
    // Level 120 was the last one selected and 121 is open, so the select has to begin on the page
    // with 121 and not on the first.
    older_progress::Of(121) = 1;
    SelectLevel(ChapterMode::Career, 120);
    Open("LevelSelect");
    Seconds(1);
    EXPECT_TRUE(ui::Shows("121")) << "it opens with the level that comes next";
}

TEST_F(OlderSelectTest, FreeDrivesBeginInTheWeatherThatWasChosen)
{
    net::SetOnline(false);
    Open("LevelSelect_FreeMode");
    Press("More/Cards/Day");
    EXPECT_TRUE(FindObject("/Select/Offline")->IsActive());
    EXPECT_TRUE(ui::Shows("Please switch on your internet to continue playing"));
    Seconds(0.4f);
    Press("Offline/Window/Buttons/Go");
    net::SetOnline(true);

    auto& select = *FindObject("/Select")->Get<LevelSelect>();
    // A number without a free drive is still remembered, but no scene is loaded for it.
    select.OpenFreeDrive(6);
    Seconds(1);
    EXPECT_EQ(LevelSelect::FreeDriveRestartNumber, 6);
    EXPECT_TRUE(scenes::IsLoaded("LevelSelect_FreeMode")) << "there is no sixth";

    // The stars are enough for the snow. The first window unlocks it and the second, which
    // congratulates, leads on to the select of the snow levels.
    KRVGameConstants::CollectedStars = 100;
    Press("More/Cards/Snow");
    Seconds(0.4f);
    Press("More/SnowPopups/Reached/Window/Buttons/Go");
    EXPECT_EQ(preferences::GetInt("IsSnowUnlocked"), 1);
    Seconds(0.4f);
    Press("More/SnowPopups/Congrats/Window/Buttons/Go");
    Seconds(0.6f);
    ASSERT_TRUE(scenes::IsLoaded("LevelSelect_snow"));
    Press("More/FreeDrive");
    for (float most = 30; most > 0 && !scenes::IsLoaded("Level_free"); most -= FrameTime) Frames(1);
    EXPECT_TRUE(scenes::IsLoaded("Level_free"));
    EXPECT_TRUE(SnowCover::IsThere());
    EXPECT_EQ(levels::EndOr("today's"), "LevelEnd_Worlds");
}

TEST_F(OlderSelectTest, RacesBeginWithTheSearchForAnOpponent)
{
    preferences::SetInt("M_L_1_Win", 1);
    scenes::Load("ChapterSelect");
    Seconds(0.5f);
    // The list is replaced after ChapterSelect has run and before the select opens, since its
    // buttons are set up from it.
    ChallengeData::Instance()->challengeLevelsList = {2};
    Open("LevelSelect_missions");
    EXPECT_FALSE(Level(163).Get<Button>()->interactable);
    EXPECT_TRUE(ui::Press("Level_162"));
    Seconds(0.5f);
    EXPECT_TRUE(scenes::IsLoaded("MatchMaking"));
    KRVBackButtonHelper::BackButtonPressed();
    Seconds(0.5f);
    // Going back from the search leads to the chapters and not to the select it was started from.
    EXPECT_TRUE(scenes::IsLoaded("ChapterSelect"));
}

// The lists stand in the scenes of the selects; the weather in those of the lessons.
TEST_F(OlderSelectTest, ListsEachLessonByItsWeather)
{
    const auto scene = [](const std::string& name) {
        return files::Read(resources::AssetFolder() / "scenes" / (name + ".scene.json")).value_or("");
    };
    // This opens a select and gathers the numbers of its level buttons. The first six characters
    // are cut off, so "Level_31" gives 31.
    const auto list = [&](const char* select) {
        std::set<int> numbers;
        Open(select);
        for (const Button* button : FindComponents<Button>(true))
            if (const std::string& name = button->Owner().name; name.starts_with("Level_"))
                numbers.insert(std::stoi(name.substr(6)));
        return numbers;
    };
    std::set<int> fog, snow, all;
    for (int level = 21; level <= 160; ++level) // the first ones explain the controls
    {
        // The scenes are searched as text and not loaded. One that can't be read counts as empty
        // and so has no weather.
        const std::string text = scene(fmt::format("Level_{}", level));
        if (text.find("\"Daylight.fogDistance\": 22") != std::string::npos) fog.insert(level);
        if (text.find("World/Snow") != std::string::npos) snow.insert(level);
        // Rain goes straight into the full set, as no list of its own is checked for it.
        if (text.find("GamePlayManager.isRaining\": true") != std::string::npos) all.insert(level);
    }
    // The seasons are rain, fog and snow together, and a level with two of them is still there
    // once. Comparing whole sets finds a missing button as well as one too many.
    all.insert(fog.begin(), fog.end());
    all.insert(snow.begin(), snow.end());
    EXPECT_EQ(list("LevelSelect_fog"), fog);
    EXPECT_EQ(list("LevelSelect_snow"), snow);
    EXPECT_EQ(list("LevelSelect_Seasons"), all);
}
