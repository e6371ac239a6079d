#include "core/boot/loading_multiple_scenes.h"
#include "core/boot/loading_visualiser.h"
#include "core/state/progress.h"
#include "engine/core/log.h"
#include "support/engine_test.h"

using namespace KRVGameConstants;

class LevelLoadingTest : public AssetTest
{
protected:
    LevelLoadingTest()
    {
        for (const char* loader : {"LoadingParts", "RaceIntro"})
            WriteScene(loader,
                       R"({"name": "Bar", "components": [{"type": "Canvas"}, {"type": "Image"}, {"type": "Text"},
                {"type": "LoadingVisualiser", "m_ProgressSlider": ".", "m_ProgressText": "."}]})");
        for (const char* part : {"City", "Level_1", "Harbour", "Main_Menu_Day"})
            WriteScene(part, R"({"name": "Ground"})");
    }
    static std::string Scenes()
    {
        std::string names;
        for (const Scene* scene : scenes::All()) names += scene->name + " ";
        return names;
    }
    // Until the bar is gone.
    bool Load(std::vector<std::string> names)
    {
        LoadingMultipleScenes::LoadScenes(std::move(names));
        Frames(3);
        for (int i = 0; i < 2000 && FindComponent<LoadingVisualiser>(); ++i) Frames(1);
        return !FindComponent<LoadingVisualiser>();
    }
};

TEST_F(LevelLoadingTest, TheBarStaysUntilAllPartsAreThere)
{
    LoadingMultipleScenes::LoadScenes({"City", "Level_1", "Harbour"});
    Seconds(3);
    EXPECT_EQ(Scenes(), "LoadingParts ");
    const Ref<Image> bar = FindComponent<Image>();
    ASSERT_TRUE(bar);
    for (float last = 0; bar->fillAmount < 1; last = bar->fillAmount)
    {
        Frames(1);
        ASSERT_TRUE(bar);
        ASSERT_GE(bar->fillAmount, last);
    }
    EXPECT_EQ(Scenes(), "City Level_1 Harbour ");
    Seconds(0.6f);
    EXPECT_FALSE(bar);
    EXPECT_EQ(Scenes(), "City Level_1 Harbour ");
}

TEST_F(LevelLoadingTest, ALaterChoiceReplacesTheFirst)
{
    LoadingMultipleScenes::LoadScenes({"City", "Level_1"});
    Seconds(1);
    gameMode = GameMode::Challenge;
    LoadingMultipleScenes::LoadScenes({"Harbour"});
    Frames(3);
    EXPECT_EQ(Scenes(), "RaceIntro ");
    EXPECT_EQ(FindComponents<LoadingVisualiser>().size(), 1u);
    EXPECT_TRUE(Load({"Harbour"}));
    EXPECT_EQ(Scenes(), "Harbour ");
}

TEST_F(LevelLoadingTest, ALevelThatCannotLoadLeadsBackToTheMenu)
{
    log::Capture log;
    EXPECT_TRUE(Load({"City", "Level_77"}));
    Frames(3);
    EXPECT_EQ(Scenes(), "Main_Menu_Day ");
    EXPECT_TRUE(log.Contains("Level_77"));
}

TEST_F(LevelLoadingTest, ALevelIsReadWhileTheBarMoves)
{
    time::SetManual(true); // so that frames wait for the workers
    LoadingMultipleScenes::LoadScenes({"City"});
    Seconds(1);
    EXPECT_EQ(Scenes(), "LoadingParts ");
    std::filesystem::remove(folder / "scenes/City.scene.json");
    Seconds(6);
    EXPECT_EQ(Scenes(), "City ");
    EXPECT_FALSE(FindComponent<LoadingVisualiser>());
}
