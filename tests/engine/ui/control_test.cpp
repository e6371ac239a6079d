// Buttons, toggles, sliders and the like: what they tell, by fingers and by code.

#include "engine/ui/backdrop.h"
#include "engine/ui/button.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/fit_content.h"
#include "engine/ui/group.h"
#include "engine/ui/input_field.h"
#include "engine/ui/key_binding.h"
#include "engine/ui/layout.h"
#include "engine/ui/segmented_control.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle_group.h"
#include "support/interface_test.h"

using namespace engine;
using input::Phase;

namespace
{

class ControlTest : public InterfaceTest
{
protected:
    // Toggles side by side, each 100 wide.
    Toggle& AddToggle(int place, Object* parent = nullptr)
    {
        const std::string name(1, static_cast<char>('a' + place));
        auto& toggle = Add(name, {100.0f * place, 0, 100, 100}, parent).Add<Toggle>();
        toggle.changed.Add(&toggle, [name](bool on) { notes.push_back(name + (on ? " on" : " off")); });
        return toggle;
    }

    void Type(std::string_view text)
    {
        input::SendText(text);
        Frames(1);
    }
    void Press(std::string_view key)
    {
        input::SendKey(key, true);
        Frames(1);
        input::SendKey(key, false);
        Frames(1);
    }
};

}

TEST_F(ControlTest, AButtonReactsOnlyWhileItAndItsGroupsDo)
{
    Object& panel = Add("panel", {0, 0, 500, 500});
    auto& group = panel.Add<engine::Group>();
    auto& button = Add("button", {0, 0, 100, 100}, &panel).Add<Button>();
    int clicks = 0;
    button.clicked.Add(&button, [&] { ++clicks; });
    Tap({50, 50});
    button.Click();
    EXPECT_EQ(clicks, 2);
    group.interactable = false;
    Tap({50, 50});
    button.Click();
    group.interactable = true;
    button.interactable = false;
    Tap({50, 50});
    EXPECT_EQ(clicks, 2);
    button.interactable = true;
    group.interactable = false;
    button.Owner().Add<engine::Group>().ignoresParents = true;
    Tap({50, 50});
    EXPECT_EQ(clicks, 3);
}

TEST_F(ControlTest, TogglesTellOfEveryChangeAndGroupsKeepOneOn)
{
    Toggle& a = AddToggle(0);
    a.SetOn(true);
    a.SetOn(true);
    EXPECT_EQ(Taken(), Notes{"a on"}) << "also when code sets it, but once";
    Tap({50, 50});
    a.SetSilently(true);
    EXPECT_EQ(Taken(), Notes{"a off"});

    auto& group = CreateObject("group", &canvas.Owner()).Add<ToggleGroup>();
    Toggle &b = AddToggle(1), &c = AddToggle(2);
    for (Toggle* toggle : {&a, &b, &c})
    {
        toggle->Owner().SetActive(false);
        toggle->group = group;
        toggle->Owner().SetActive(true);
    }
    EXPECT_EQ(group.Current(), &a);
    Tap({150, 50});
    EXPECT_EQ(Taken(), (Notes{"a off", "b on"}));
    Tap({150, 50});
    EXPECT_EQ(Taken(), Notes{}) << "one stays on";
    c.SetOn(true);
    EXPECT_EQ(Taken(), (Notes{"b off", "c on"}));
    group.mayBeAllOff = true;
    Tap({250, 50});
    EXPECT_EQ(Taken(), Notes{"c off"});
    EXPECT_EQ(group.Current(), nullptr);
}

TEST_F(ControlTest, SegmentsExcludeEachOther)
{
    Object& row = Add("row", {0, 0, 300, 100});
    for (int i : {0, 1, 2}) AddToggle(i, &row);
    auto& control = row.Add<SegmentedControl>();
    control.changed.Add(&control, [](int index) { notes.push_back("chose " + std::to_string(index)); });
    auto shown = [&] {
        std::string on;
        for (const Ref<Toggle>& segment : control.Segments()) on += segment->IsOn() ? '1' : '0';
        return on;
    };
    auto chosen = [] {
        Notes all = Taken();
        std::erase_if(all, [](const std::string& note) { return !note.starts_with("chose"); });
        return all;
    };
    EXPECT_EQ(shown(), "000");
    Tap({150, 50});
    EXPECT_EQ(chosen(), Notes{"chose 1"});
    EXPECT_EQ(shown(), "010");
    Tap({150, 50});
    EXPECT_EQ(chosen(), Notes{}) << "a chosen segment can't be given up";
    control.Select(2);
    EXPECT_EQ(chosen(), Notes{"chose 2"});
    control.SelectSilently(0);
    EXPECT_EQ(chosen(), Notes{});
    EXPECT_EQ(shown(), "100");
    control.Select(-1);
    EXPECT_EQ(chosen(), Notes{"chose -1"});
    EXPECT_EQ(shown(), "000");
}

TEST_F(ControlTest, ASliderFollowsTheFingerWithinItsRange)
{
    auto& slider = Add("slider", {100, 0, 400, 50}).Add<Slider>();
    slider.changed.Add(&slider, [](float value) { notes.push_back(std::to_string(static_cast<int>(value * 100))); });
    Touch(1, Phase::Began, {200, 25});
    Touch(1, Phase::Moved, {300, 700});
    Touch(1, Phase::Moved, {5000, 25});
    Touch(1, Phase::Moved, {6000, 25});
    Touch(1, Phase::Ended, {6000, 25});
    EXPECT_EQ(Taken(), (Notes{"25", "50", "100"})) << "beside it and beyond its end";
    slider.SetSilently(0.1f);
    EXPECT_EQ(Taken(), Notes{});
    slider.SetValue(0.1f);
    slider.SetValue(-7);
    EXPECT_EQ(Taken(), Notes{"0"});

    slider.wholeNumbers = true;
    slider.way = Slider::Way::RightToLeft;
    slider.SetRange(0, 4);
    Tap({190, 25});
    EXPECT_EQ(slider.value, 3);
    slider.interactable = false;
    Tap({490, 25});
    EXPECT_EQ(slider.value, 3);
}

TEST_F(ControlTest, ADropDownOffersItsOptionsAboveEverything)
{
    Object& control = Add("control", {0, 500, 300, 100});
    Object& label = CreateObject("label", &control);
    label.Add<Box>().size = {300, 100};
    Object& list = Add("list", {0, -200, 300, 100}, &control);
    list.Get<Box>()->pivot = Vector2(0, 1);
    list.Add<VerticalLayout>();
    list.Add<FitContent>().height = true;
    Add("option", {0, 0, 300, 60}, &list).Add<Toggle>();
    list.SetActive(false);
    Add("later", {0, 0, 1920, 400}); // lies over the control's neighbourhood

    auto& choice = control.Add<DropDown>();
    choice.label = label.Add<Text>();
    choice.list = list;
    choice.SetOptions({"one", "two", "three"});
    choice.changed.Add(&choice, [](int index) { notes.push_back(std::to_string(index)); });
    EXPECT_EQ(choice.label->text, "one");

    Tap({50, 550});
    ASSERT_TRUE(choice.IsOpen());
    Frames(1);
    EXPECT_TRUE(ui::Press("three")) << ui::ObstacleTo("three");
    Frames(3);
    EXPECT_EQ(Taken(), Notes{"2"});
    EXPECT_EQ(choice.label->text, "three");
    EXPECT_FALSE(choice.IsOpen());

    Tap({50, 550});
    EXPECT_TRUE(choice.IsOpen());
    EXPECT_TRUE(Backdrop::IsUp()) << "or Escape leaves the screen too";
    Tap({1500, 900});
    Frames(1);
    EXPECT_FALSE(choice.IsOpen()) << "a tap beside it closes it";
    EXPECT_FALSE(Backdrop::IsUp());
    EXPECT_EQ(Taken(), Notes{});
    choice.SetSilently(99);
    EXPECT_EQ(choice.value, 2);
    choice.ClearOptions();
    EXPECT_EQ(choice.label->text, "");

    choice.options = {"one"};
    choice.value = 7; // as a scene may say
    control.SetActive(false);
    control.SetActive(true);
    EXPECT_EQ(choice.label->text, "one");
}

TEST_F(ControlTest, ATextFieldTakesKeysWhileItIsTouchedLast)
{
    Object& frame = Add("field", {0, 0, 600, 100});
    Object& label = CreateObject("label", &frame);
    label.Add<Box>().anchors = *Anchors::Named("Stretch");
    auto& field = frame.Add<InputField>();
    field.label = label.Add<Text>();
    field.characterLimit = 6;
    field.submitted.Add(&field, [](const std::string& text) { notes.push_back(text); });

    Type("x");
    EXPECT_EQ(field.text, "") << "nobody asked for it";
    Tap({300, 50});
    Type("Zoë");
    Type("\n\t車");
    EXPECT_EQ(field.text, "Zoë車");
    Press("Backspace");
    Press("Backspace");
    EXPECT_EQ(field.text, "Zo") << "whole letters";
    Press("Home");
    Type("12345");
    EXPECT_EQ(field.text, "1234Zo") << "no more than the limit";

    input::SendKey("Left Shift", true);
    Press("Left");
    Press("Left");
    input::SendKey("Left Shift", false);
    Type("é");
    EXPECT_EQ(field.text, "12éZo") << "in place of what is selected";
    input::SendKey("Left Ctrl", true);
    Press("A");
    input::SendKey("Left Ctrl", false);
    Press("Delete");
    EXPECT_EQ(field.text, "");
    field.accepts = InputField::Accepts::Number;
    Type("a-1.5b");
    Press("Return");
    EXPECT_EQ(Taken(), Notes{"-1.5"});
    EXPECT_FALSE(field.IsFocused());

    Tap({300, 50});
    Type("7");
    Tap({1500, 900});
    EXPECT_EQ(Taken(), Notes{"-1.57"}) << "left by a tap elsewhere";

    Object& close = Add("close", {800, 0, 100, 100});
    close.Add<Button>().clicked.Add(&close, [] { notes.push_back("closed"); });
    close.Add<KeyBinding>().keys = {"Escape"};
    Tap({300, 50});
    Press("Escape");
    Frames(2);
    EXPECT_EQ(Taken(), Notes{"-1.57"}) << "the key ends the writing, and nothing else";
    Tap({300, 50});
    frame.SetActive(false);
    EXPECT_EQ(Taken(), Notes{"-1.57"}) << "left because it was hidden";
    Frames(1);
    frame.SetActive(true);
    Frames(1);
    EXPECT_FALSE(field.IsFocused());
    EXPECT_EQ(Taken(), Notes{});
}

TEST_F(ControlTest, FingersPutTheCaretAndSelect)
{
    Object& frame = Add("field", {0, 0, 600, 100});
    Object& label = CreateObject("label", &frame);
    label.Add<Box>().anchors = *Anchors::Named("Stretch");
    auto& field = frame.Add<InputField>();
    field.label = label.Add<Text>();
    field.SetText("abcdef");
    Frames(1);
    const TextLayout& layout = field.label->LayOut({600, 100});
    const Vector2 second(layout.CaretAt(2).x + 1, 50), fourth(layout.CaretAt(4).x + 1, 50);
    Tap(second);
    Type("-");
    EXPECT_EQ(field.text, "ab-cdef");
    field.SetText("abcdef");
    Touch(1, Phase::Began, second);
    Touch(1, Phase::Moved, fourth);
    Touch(1, Phase::Ended, fourth);
    Type("-");
    EXPECT_EQ(field.text, "ab-ef");
}
