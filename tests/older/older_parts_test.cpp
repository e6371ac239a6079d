// Small parts of older scenes: what shows while something loads, and what menus and cars had.

#include "core/state/economy.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "engine/audio/audio.h"
#include "engine/ui/interface.h"
#include "older/loading/loading.h"
#include "older/screens/menu_parts.h"
#include "older/vehicle/engine_sound.h"
#include "support/started_level.h"
#include "vehicle/drive/level_controller.h"

namespace
{

class OlderPartsTest : public AssetTest
{
protected:
    void Open(const std::string& objects)
    {
        WriteScene("Here", objects);
        WriteScene("There", R"({"name": "Sign"})");
        LoadScene("Here");
    }
    bool Comes(const char* scene)
    {
        for (float most = 20; most > 0 && !scenes::IsLoaded(scene); most -= FrameTime) Frames(1);
        return scenes::IsLoaded(scene);
    }
};

}

TEST_F(OlderPartsTest, ShowThatSomethingLoads)
{
    Open(
        R"({"name": "Loading", "components": [{"type": "Loading"}], "children": [{"name": "Picture", "active": false}]})");
    Object& picture = *FindObject("/Loading/Picture");
    Loading::Instance()->LoadLevelWithPercentage("There");
    Frames(1);
    EXPECT_TRUE(picture.IsActive());
    EXPECT_TRUE(Comes("There"));
    Frames(2);
    EXPECT_FALSE(picture.IsActive()) << "it stays, but isn't seen";

    KRVGameConstants::LevelSceneToLoad = "There";
    Open(R"({"name": "Tips", "components": [{"type": "LoadingTips", "bar": "Bar", "percentage": "Label"}],
             "children": [{"name": "Bar", "components": [{"type": "Image", "fillAmount": 0}]}, {"name": "Label", "components": [{"type": "Text"}]}]})");
    Frames(20);
    const auto& tips = *FindObject("/Tips")->Get<LoadingTips>();
    EXPECT_GT(tips.bar->fillAmount, 0);
    EXPECT_LT(tips.bar->fillAmount, 0.75f);
    EXPECT_FALSE(scenes::IsLoaded("There"));
    EXPECT_TRUE(Comes("There"));
    Seconds(20);
    EXPECT_EQ(tips.percentage->text, "98%");

    WriteScene("Cover", R"({"name": "Cover", "components": [{"type": "LoadingCover"}]})");
    scenes::Add("Cover");
    Seconds(0.2f);
    EXPECT_TRUE(scenes::IsLoaded("Cover"));
    Seconds(1);
    EXPECT_FALSE(scenes::IsLoaded("Cover")) << "nothing came: the player sees the screen again";
}

TEST_F(OlderPartsTest, AskForNothingThatIsNotThere)
{
    log::Capture log;
    Open(R"({"name": "Older", "components": [{"type": "Preloader"}, {"type": "LoadingScene"}]})");
    Seconds(0.5f);
    EXPECT_TRUE(scenes::IsLoaded("Here"));
    for (const auto& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
    WriteScene("ChapterSelect", R"({"name": "Hub"})");
    auto& older = *FindObject("/Older")->Get<LoadingScene>();
    older.TakeUserToTheChapterSelect("Later");
    Seconds(0.5f);
    EXPECT_TRUE(scenes::IsLoaded("Here"));
    older.TakeUserToTheChapterSelect("Not Now");
    EXPECT_TRUE(Comes("ChapterSelect"));
}

TEST_F(OlderPartsTest, HideWhatCannotBePaid)
{
    using KRVGameConstants::CoinsToPlayOpenWord;
    for (const int missing : {0, 1})
    {
        preferences::SetInt(KRVGameConstants::KEY_COINBALANCE, CoinsToPlayOpenWord - missing);
        Open(
            R"({"name": "Menu", "components": [{"type": "CheckCoinsAvailability", "objs": ["Pay"]}], "children": [{"name": "Pay"}]})");
        EXPECT_EQ(FindObject("/Menu/Pay")->IsActive(), missing == 0);
    }
}

TEST_F(OlderPartsTest, LetAnEngineSoundAsItTurns)
{
    Open(R"({"name": "Sound", "components": [{"type": "AudioSource"}, {"type": "EngineSound"}]})");
    auto& sound = *FindObject("/Sound")->Get<EngineSound>();
    auto& source = *FindObject("/Sound")->Get<AudioSource>();
    Seconds(1);
    const auto [idlePitch, idleVolume] = std::pair(source.pitch, source.volume);
    sound.engineCurrentRPM = 3500;
    sound.gasPedalPressing = true;
    Seconds(1);
    EXPECT_GT(source.pitch, idlePitch);
    EXPECT_GT(source.volume, idleVolume);
    sound.isShifting = true;
    Seconds(1);
    EXPECT_LT(source.volume, idleVolume);
}

TEST_F(EngineTest, AnOlderLoadingScreenLeadsToTheLevelOrBackToTheHub)
{
    const auto comes = [this](const char* scene) {
        for (int i = 0; i < 3000 && !(scenes::IsLoaded(scene) && !scenes::IsLoaded("LoadingTips")); ++i) Frames(1);
        return scenes::IsLoaded(scene) && !scenes::IsLoaded("LoadingTips");
    };
    KRVGameConstants::LevelSceneToLoad = "Street";
    scenes::Load("LoadingTips");
    EXPECT_TRUE(comes("Street"));
    KRVGameConstants::LevelSceneToLoad = "Level_1";
    scenes::Load("LoadingTips");
    EXPECT_TRUE(comes("Level_1"));
    EXPECT_TRUE(scenes::IsLoaded("Suburb")) << "nobody has brought its street before";
    scenes::Load("LoadingTips");
    Seconds(0.5f);
    EXPECT_TRUE(ui::Press("/Tips/Back"));
    EXPECT_TRUE(comes("ChapterSelect"));
    EXPECT_FALSE(scenes::IsLoaded("Level_1"));
    EXPECT_FALSE(FindObject("/WayBack"));
}

TEST_F(StartedLevel, OlderEnginesFollowTheirCar)
{
    StartLevel("Level_2");
    const auto car = LevelController::Instance()->myCar;
    Object& engine = CreateObject("Engine");
    engine.SetParent(&car->Owner());
    engine.Add<AudioSource>();
    auto& sound = engine.Add<EngineSound>();
    engine.Add<Mobile_RPMFromRCK>().rpmMultiplyFactor = 2;
    input::SendKey("Up", true);
    Seconds(2);
    EXPECT_EQ(sound.carMaxSpeed, car->carSetting.LimitForwardSpeed);
    EXPECT_GT(sound.engineCurrentRPM, 0);
    EXPECT_NEAR(sound.engineCurrentRPM, 2 * car->motorRPM, 200);
}
