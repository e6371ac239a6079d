// Starts the game as a player does, as a program of its own with authored data beside it.

#include "engine/render/texture.h"
#include "engine/storage/files.h"
#include "support/engine_test.h"

#include <fstream>
#include <nlohmann/json.hpp>
#include <sys/wait.h>

using namespace engine;

namespace
{

class GameProgramTest : public AssetTest
{
protected:
    GameProgramTest()
    {
        const auto built = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "game";
        std::filesystem::copy_file(built, folder / "game");
        Write("assets/scenes/Lamp.scene.json", R"({"objects": [
            {"name": "Interface", "components": [{"type": "Canvas"}], "children": [
                {"name": "Off", "components": [{"type": "Box", "anchors": "Stretch"}, {"type": "Image", "color": "#ff0000"},
                    {"type": "Button", "clicked": [{"target": "../On", "call": "Object.SetActive", "with": true}]}]},
                {"name": "On", "active": false, "components": [{"type": "Box", "anchors": "Stretch"},
                    {"type": "Image", "color": "#0000ff"}]}]}]})");
    }

    // Its exit code; what it says goes to `said`.
    int Run(const std::string& options, const std::string& environment = "")
    {
        const std::string command =
            fmt::format("cd {} && {} ./game {} {} 2>&1", folder.string(), environment, way, options);
        FILE* pipe = popen(command.c_str(), "r");
        said.clear();
        for (int letter; (letter = std::fgetc(pipe)) != EOF;) said += static_cast<char>(letter);
        return WEXITSTATUS(pclose(pipe));
    }
    void ExpectSaid(std::initializer_list<const char*> parts) const
    {
        for (const char* part : parts) EXPECT_NE(said.find(part), std::string::npos) << part << " is not in: " << said;
    }

    std::string said, way = "--headless";
};

}

TEST_F(GameProgramTest, PlaysAScriptAndSavesItsPicture)
{
    Write("press.script", "press Off\nwait 0.5\n");
    EXPECT_EQ(Run("--scene Lamp --size 64x48 --script press.script --shot lamp.png"), 0);
    EXPECT_EQ(said, "");
    const auto picture = Texture::Read(folder / "lamp.png");
    ASSERT_EQ(picture->width, 64);
    const uint8_t* middle = &picture->pixels[(24 * 64 + 32) * 4];
    EXPECT_LT(middle[0], 20);
    EXPECT_GT(middle[2], 235);

    Write("press.script", "press On\n");
    EXPECT_EQ(Run("--scene Lamp --script press.script"), 1);
    ExpectSaid({"press.script:1", "\"On\" can't be pressed"});
}

TEST_F(GameProgramTest, NamesWhatItCannotDo)
{
    EXPECT_EQ(Run("--scene Street"), 2);
    ExpectSaid({"\"Street\"", "\n  Lamp"});
    EXPECT_EQ(Run("--speed 3"), 2);
    ExpectSaid({"--speed"});
    EXPECT_EQ(Run("--scene Lamp --shot nowhere/lamp.png"), 1);
    ExpectSaid({"nowhere/lamp.png"});
}

TEST_F(GameProgramTest, EndsWhereNobodyWouldSeeIt)
{
    way = "--data saves";
    const char* nowhere = "env -u DISPLAY -u WAYLAND_DISPLAY timeout 60";
    EXPECT_EQ(Run("--scene Lamp", nowhere), 1);
    ExpectSaid({"There is no display."});
    EXPECT_EQ(Run("--scene Lamp --size 64x48 --shot lamp.png", nowhere), 0) << said;
    EXPECT_TRUE(std::filesystem::exists(folder / "lamp.png"));
}

TEST_F(GameProgramTest, LeavesAFolderAloneInWhichAnotherGameRuns)
{
    files::SetDataFolder(folder / "saves");
    ASSERT_TRUE(files::LockDataFolder());
    EXPECT_EQ(Run("--scene Lamp --data saves"), 1);
    ExpectSaid({"runs already"});
    EXPECT_EQ(Run("--scene Lamp --data others"), 0);
}

TEST_F(GameProgramTest, StartsWithFontsThatCannotBeRead)
{
    Write("assets/scenes/Sign.scene.json", R"({"objects": [{"name": "Interface", "components": [{"type": "Canvas"}],
        "children": [{"name": "Line", "components": [{"type": "Box"}, {"type": "Text", "text": "Hello"}]}]}]})");
    Write(".fonts/mine/Own.ttf", "");
    std::filesystem::permissions(folder / ".fonts/mine", std::filesystem::perms::none);
    const std::string player = getuid() == 0 ? "setpriv --reuid=65534 --clear-groups " : ""; // root may read everything
    EXPECT_EQ(Run("--scene Sign --shot /dev/null", player + "env HOME=."), 0);
    EXPECT_EQ(said, "");
    std::filesystem::permissions(folder / ".fonts/mine", std::filesystem::perms::owner_all);
}

TEST_F(GameProgramTest, ListsWhatAuthorsMayWrite)
{
    EXPECT_EQ(Run("--classes"), 0);
    ExpectSaid({"\nButton, a ", "\n  clicked ", "Object.SetActive "});
    EXPECT_EQ(Run("--classes Buton"), 2);
    ExpectSaid({"did you mean \"Button\"?"});

    EXPECT_EQ(Run("--classes StopSign"), 0);
    ExpectSaid({"unused"});
    Write("assets/scenes/Road.scene.json", R"({"objects": [{"components": [{"type": "StopSign"}]}]})");
    EXPECT_EQ(Run("--classes StopSign"), 0);
    EXPECT_EQ(said.find("unused"), std::string::npos);
}

// A scene of the game has it, authors may want it, or older scenes do, and then it says what does its work today.
TEST_F(GameProgramTest, HasNoClassThatIsForgotten)
{
    const auto assets = std::filesystem::absolute("assets");
    std::filesystem::remove_all(folder / "assets");
    std::filesystem::create_directory_symlink(assets, folder / "assets");
    EXPECT_EQ(Run("--classes"), 0);
    EXPECT_EQ(said.find("forgotten"), std::string::npos)
        << said.substr(std::min(said.find("forgotten"), said.size()), 200);
    std::ifstream file(assets / "settings/older_classes.json");
    const auto older = nlohmann::json::parse(file, nullptr, true, true);
    for (const auto& [name, today] : older.items())
        ExpectSaid({fmt::format("(unused, for older scenes: {})\n{}", today.get<std::string>(), name).c_str()});
}

TEST_F(GameProgramTest, ChecksAllDataWithoutPlayingIt)
{
    Write("assets/scenes/Boot.scene.json", R"({"objects": []})");
    EXPECT_EQ(Run("--check"), 0);
    Write("assets/resources/Localisation.csv", "KEY,English\nGreeting,Hello\n");
    Write("assets/resources/Door.template.json", R"({"components": [{"type": "Buton"}]})");
    Write("assets/scenes/Shop.scene.json", R"({"objects": [
        {"name": "Enter", "components": [{"type": "OnButtonClickLoadScene", "SceneName": "Lmap"}]},
        {"name": "Talk", "components": [{"type": "LocaliseText", "Key": "Greting"}]},
        {"name": "Switch", "components": [{"type": "Button", "clicked": [{"target": "/Talk", "call": "Object.SetActiv"}]}]}]})");
    EXPECT_EQ(Run("--check"), 1);
    ExpectSaid({"did you mean \"Button\"?", "did you mean \"Lamp\"?", "did you mean \"Greeting\"?",
                "did you mean \"Object.SetActive\"?", "Shop.scene.json"});
}

TEST_F(GameProgramTest, GoesOnWithBrokenData)
{
    Write("assets/scenes/Broken.scene.json", R"({"objects": [
        {"name": "Door", "components": [{"type": "Button", "sound": 1}, {"type": "Knocker"}]},
        {"template": "Missing"}, {"name": "Lamp", "components": [{"type": "Light", "range": "far"}]}]})");
    Write("assets/scenes/HalfWritten.scene.json", R"({"objects": [{"name": "Door")");
    EXPECT_EQ(Run("--scene Broken"), 0);
    ExpectSaid({"Broken.scene.json: /Door: Button.sound", "Knocker", "\"Missing\"", "/Lamp: Light.range"});
    EXPECT_EQ(Run("--scene HalfWritten"), 0);
    ExpectSaid({"HalfWritten.scene.json is broken"});
}
