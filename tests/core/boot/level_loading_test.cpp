#include "core/boot/loading_multiple_scenes.h"
#include "core/boot/loading_visualiser.h"
#include "core/state/progress.h"
#include "engine/core/log.h"
#include "engine/ui/button.h"
#include "older/city/city_gate.h"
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

TEST_F(LevelLoadingTest, TheBarEndsWithTheLastPart)
{
    LoadingMultipleScenes::LoadScenes({"City", "Level_1", "Harbour"});
    Frames(3);
    const Ref<Image> bar = FindComponent<Image>();
    for (float last = 0; bar; Frames(1))
    {
        EXPECT_GE(bar->fillAmount, last);
        last = bar->fillAmount;
        EXPECT_TRUE(last < 1 || Scenes() == "City Level_1 Harbour ") << Scenes();
    }
    EXPECT_EQ(Scenes(), "City Level_1 Harbour ");
    EXPECT_LT(time::RealNow(), 0.5) << "nobody waits for a bar";
}

TEST_F(LevelLoadingTest, ALaterChoiceReplacesTheFirst)
{
    LoadingMultipleScenes::LoadScenes({"City", "Level_1"});
    Frames(2);
    chapterMode = ChapterMode::Challenge;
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

TEST_F(LevelLoadingTest, AnAnimationEndsInTheScenesThatAButtonHasNamed)
{
    WriteScene("Pause",
               R"({"name": "Leave", "components": [{"type": "LoadSceneAnimEvent"}, {"type": "Button", "clicked": [
        {"target": ".", "call": "LoadSceneAnimEvent.NameScene", "with": "City"},
        {"target": ".", "call": "LoadSceneAnimEvent.NameAdditiveScene", "with": "Harbour"}]}]})");
    LoadScene("Pause");
    FindComponent<Button>()->clicked();
    EXPECT_EQ(Scenes(), "Pause ");
    FindComponent<LoadSceneAnimEvent>()->LoadSceneAdditive();
    Frames(2);
    EXPECT_EQ(Scenes(), "City Harbour ");
}
