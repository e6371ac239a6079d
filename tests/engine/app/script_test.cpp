#include "engine/app/screen.h"
#include "engine/app/script.h"
#include "engine/input/input.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/group.h"
#include "engine/ui/image.h"
#include "engine/ui/interface.h"
#include "engine/ui/mask.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "support/engine_test.h"

using namespace engine;

namespace
{

class ScriptTest : public AssetTest
{
protected:
    // Plays a script to its end. What stopped it, or nothing.
    std::string Play(const std::string& text)
    {
        Write("test.script", text);
        script = Script::Read(folder / "test.script");
        std::string failure;
        RoutineHandle playing = Detach(Watch(script, failure));
        for (int i = 0; i < 10000 && playing.IsRunning(); ++i)
        {
            Frames(1);
            if (input::IsKeyDown("Up")) held += FrameTime;
        }
        EXPECT_FALSE(playing.IsRunning());
        return failure;
    }
    static Routine Watch(const Script& script, std::string& failure)
    {
        try
        {
            co_await script.Run();
        }
        catch (const std::exception& error)
        {
            failure = error.what();
        }
    }

    Script script;
    float held = 0; // seconds that the key Up was down
};

}

TEST_F(ScriptTest, PlaysTheKeyboard)
{
    EXPECT_EQ(Play("# drives off\n"
                   "press key up for 1.5   # any case\n"
                   "\n"
                   "wait 1\n"
                   "hold key Left\n"),
              "");
    EXPECT_NEAR(held, 1.5f, 2 * FrameTime);
    Frames(1);
    EXPECT_TRUE(input::IsKeyDown("Left"));
}

TEST_F(ScriptTest, WaitsForWhatShows)
{
    Object& panel = CreateObject("Panel");
    panel.SetActive(false);
    runtime->scheduler.Run([&] { panel.SetActive(true); }, 5);
    EXPECT_EQ(Play("wait for Panel\n"), "");
    EXPECT_NEAR(time::RealNow(), 5, 0.1);

    const std::string failure = Play("wait 1\nwait for Result within 3");
    EXPECT_NE(failure.find("test.script:2"), std::string::npos) << failure;
    EXPECT_NE(failure.find("Result"), std::string::npos) << failure;
}

TEST_F(ScriptTest, WhatIsHiddenDoesNotShow)
{
    screen::SetSize(1920, 1080);
    Object& canvas = CreateObject("Canvas");
    canvas.Add<Canvas>();
    auto add = [](std::string name, Object& parent, Vector2 position) -> Object& {
        Object& element = CreateObject(std::move(name), &parent);
        element.Add<Box>().position = position;
        element.Get<Box>()->size = {200, 100};
        return element;
    };
    auto addImage = [&](std::string name, Object& parent, Vector2 position) {
        add(std::move(name), parent, position).Add<Image>();
    };
    addImage("Star", add("Shown", canvas, {0, 0}), {0, 0});
    addImage("Star", add("Off", canvas, {0, 0}), {0, 0});
    canvas.Find("Off")->SetActive(false);
    addImage("Star", add("Faded", canvas, {0, 0}), {0, 0});
    canvas.Find("Faded")->Add<engine::Group>().opacity = 0;
    addImage("Outside", canvas, {2000, 0});
    add("Empty", canvas, {0, 0});
    Object& list = add("List", canvas, {0, 0});
    list.Add<Mask>();
    addImage("Scrolled", list, {0, 300});
    Frames(1);

    EXPECT_EQ(Play("wait for /Canvas/Shown within 1\nwait for /Canvas/Shown/Star within 1"), "");
    for (const char* hidden : {"Off", "Off/Star", "Faded", "Faded/Star", "Outside", "Empty", "List/Scrolled"})
        EXPECT_NE(Play(fmt::format("wait for /Canvas/{} within 0.1", hidden)), "") << hidden;
}

TEST_F(ScriptTest, TouchesTheInterface)
{
    screen::SetSize(1920, 1080);
    Object& canvas = CreateObject("Canvas");
    canvas.Add<Canvas>();
    auto add = [&](std::string name, Vector2 position) -> Object& {
        Object& element = CreateObject(std::move(name), &canvas);
        element.Add<Box>().position = position;
        element.Get<Box>()->size = {200, 100};
        element.Add<Image>();
        return element;
    };
    Object& shade = add("Shade", {0, 0});
    Object& title = CreateObject("Title", &canvas);
    title.Add<Box>().size = {600, 100};
    auto& text = title.Add<Text>();
    shade.SetSiblingIndex(5);
    auto& slider = add("Volume", {0, -300}).Add<Slider>();
    Object& button = add("Play", {0, 0});
    button.SetSiblingIndex(0);
    button.Add<Button>().clicked.Add(&button, [&] { text.SetText("<b>Level</b> 1"); });
    runtime->scheduler.Run([&] { shade.SetActive(false); }, 3); // until then it covers the button

    EXPECT_EQ(Play("press Play\n"
                   "expect Level 1\n"
                   "drag Volume by 60 0 for 0.5\n"
                   "hold Play\n"
                   "wait 1\n"),
              "");
    EXPECT_GT(time::RealNow(), 3);
    EXPECT_GT(slider.value, 0.7f);
    EXPECT_TRUE(button.Get<Button>()->IsPointerDown());

    shade.SetActive(true);
    const std::string failure = Play("press Canvas/Play");
    EXPECT_NE(failure.find("covered by /Canvas/Shade"), std::string::npos) << failure;
    EXPECT_NE(Play("expect Level 2 within 1"), "");
    EXPECT_NE(Play("release Play"), "");
}

TEST_F(ScriptTest, NamesEveryWrongLine)
{
    Write("test.script", "wait 1\nwait long\npress\npress key Up\njump\n");
    try
    {
        Script::Read(folder / "test.script");
        ADD_FAILURE();
    }
    catch (const std::invalid_argument& error)
    {
        const std::string text = error.what();
        for (const char* line : {":2: \"wait long\"", ":3: \"press\"", ":5: \"jump\""})
            EXPECT_NE(text.find(line), std::string::npos) << text;
        EXPECT_EQ(std::ranges::count(text, '\n'), 2);
    }
}
