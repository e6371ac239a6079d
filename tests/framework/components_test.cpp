// Components that follow taps, keys, the player's volumes and the log.

#include "engine/app/app.h"
#include "engine/app/screen.h"
#include "engine/audio/audio.h"
#include "engine/input/input.h"
#include "engine/storage/files.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"
#include "framework/components/log_to_disk.h"
#include "framework/dialogs/dialog_manager.h"
#include "support/game_test.h"

using namespace framework;

namespace
{
class ComponentsTest : public GameTest
{
protected:
    ComponentsTest()
    {
        engine::screen::SetSize(1920, 1080);
        Start();
    }
    void Tap(engine::Vector2 at)
    {
        engine::ui::Release(engine::ui::Touch(at));
        Frames(3);
    }
    std::string ActiveScene() { return engine::scenes::Active()->name; }
};
}

TEST_F(ComponentsTest, ATapLeadsToTheNextSceneUnlessSomethingElseIsMeant)
{
    WriteScene("Next", R"({"name": "Key", "components": [
        {"type": "DialogManager"}, {"type": "OnEscapeLoadScene", "SceneName": "Intro"}]})");
    Write("resources/Dialog/GeneralMessage.template.json",
          R"({"name": "Message", "components": [{"type": "Box"}, {"type": "DialogInstance"}],
              "children": [{"name": "Window"}]})");
    WriteScene("Intro", R"(
        {"name": "Canvas", "components": [{"type": "Canvas"}, {"type": "DialogManager"}], "children": [
            {"name": "Sound", "components": [{"type": "Box", "size": [200, 200]}, {"type": "Image"}]}]},
        {"name": "Tap", "components": [{"type": "OnMouseClickOrTapLoadScene", "SceneName": "Next",
                                        "BlockingGameObjects": ["/Canvas/Sound"]}]})");
    LoadScene("Intro");
    Tap({960, 540}); // on the button
    EXPECT_EQ(ActiveScene(), "Intro");
    DialogInstance* dialog = DialogManager::ShowInfo({.Text = "Hello"});
    Frames(2);
    Tap({100, 100});
    EXPECT_EQ(ActiveScene(), "Intro");
    dialog->Done();
    Seconds(1);
    ASSERT_EQ(DialogManager::Count(), 0);
    Tap({100, 100});
    EXPECT_EQ(ActiveScene(), "Next");
    dialog = DialogManager::ShowInfo({.Text = "Hello"});
    engine::input::SendKey("Escape", true); // answers the dialog
    Frames(2);
    EXPECT_EQ(ActiveScene(), "Next");
    dialog->Done();
    engine::input::SendKey("Escape", false);
    Frames(1);
    engine::input::SendKey("Escape", true);
    Frames(2);
    EXPECT_EQ(ActiveScene(), "Intro");
}

TEST_F(ComponentsTest, SoundsKeepToTheVolumesOfThePlayer)
{
    GameManager::Instance()->SetBackGroundAudioVolume(0.5f);
    WriteScene("River", R"(
        {"name": "Water", "components": [{"type": "AudioSource"}, {"type": "CopyBackgroundVolume", "Multiplier": 0.5}]},
        {"name": "Birds", "components": [{"type": "AudioSource"}, {"type": "CopyGlobalEffectVolume"}]})");
    LoadScene("River");
    auto volume = [](const char* name) { return engine::FindObject(name)->Get<engine::AudioSource>()->volume; };
    EXPECT_EQ(volume("Water"), 0.25f);
    EXPECT_EQ(volume("Birds"), 1);
    GameManager::Instance()->SetBackGroundAudioVolume(0.8f);
    GameManager::Instance()->SetEffectAudioVolume(0.2f);
    Frames(2);
    EXPECT_EQ(volume("Water"), 0.4f);
    EXPECT_EQ(volume("Birds"), 0.2f);
}

TEST_F(ComponentsTest, ErrorsGoToAFileWhereADeveloperHasStartedTheGame)
{
    const auto file = engine::files::DataFolder() / "log.txt";
    WriteScene("Logged", R"({"name": "Log", "components": [{"type": "LogToDisk"}]})");
    LoadScene("Logged");
    engine::log::Capture quiet;
    engine::log::Error("before");
    Frames(1);
    EXPECT_FALSE(std::filesystem::exists(file));

    engine::Destroy(&LogToDisk::Instance()->Owner());
    engine::app::SetDevelopmentEditor(true);
    LoadScene("Logged");
    engine::app::SetDevelopmentEditor(false);
    engine::log::Warning("a warning");
    engine::log::Error("an error");
    Frames(1);
    const std::string text = engine::files::Read(file).value_or("");
    EXPECT_TRUE(text.starts_with("Logged at: "));
    EXPECT_NE(text.find(" - Log Desc: an error - Trace: tests(+0x"), text.npos) << text;
    EXPECT_TRUE(text.ends_with(" - Type: Error\n"));
    EXPECT_EQ(std::ranges::count(text, '\n'), 1);
}

TEST_F(ComponentsTest, DevelopersReadTheLatestLinesOfTheLogOnTheScreen)
{
    WriteScene(
        "Watched",
        R"({"name": "Log", "components": [{"type": "Text"}, {"type": "LogToScreen", "Output": ".", "MaxLines": 4}]})");
    LoadScene("Watched");
    EXPECT_FALSE(engine::FindObject("Log")) << "not for players";

    engine::app::SetDevelopmentEditor(true);
    LoadScene("Watched");
    engine::app::SetDevelopmentEditor(false);
    engine::log::Capture quiet;
    for (int i = 0; i < 4; ++i) engine::log::Warning("warning {}", i);
    engine::log::Error("an error");
    Frames(1);
    const std::string text = engine::FindObject("Log")->Get<engine::Text>()->text;
    EXPECT_TRUE(text.starts_with("[Warning] : warning 2\n[Warning] : warning 3\n[Error] : an error\ntests(+0x"))
        << text;
}
