// Dialogs: what they show, which buttons they offer, and where the answer goes.

#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/utilities/game_object_helper.h"
#include "support/game_test.h"

using namespace framework;
using engine::Object;

namespace
{

class DialogTest : public GameTest
{
protected:
    DialogTest()
    {
        Write("resources/Localisation.csv", "KEY,English\nSpeed,Too fast!\nSlow,Slow down.\nButton.Ok,Fine\n"
                                            "Button.Cancel,Back\nButton.Yes,Yes\nButton.No,No\n");
        WriteDialog("GeneralMessage", R"({"name": "OkButton", "components": [{"type": "Button",
            "clicked": [{"target": "../../..", "call": "DialogInstance.DoneOk"}]}]})");
        GlobalLocalisation::Clear();
        Start();
        engine::CreateObject("Dialogs").Add<DialogManager>();
    }

    void WriteDialog(const std::string& name, const std::string& buttons)
    {
        Write("resources/Dialog/" + name + ".template.json", R"({"name": ")" + name + R"(",
            "components": [{"type": "Canvas"}, {"type": "DialogInstance"}],
            "children": [{"name": "Window", "active": false, "children": [
                {"name": "Content", "children": [
                    {"name": "ph_Title", "components": [{"type": "Text", "text": "Untitled"}]},
                    {"name": "ph_Image", "components": [{"type": "Image"}]},
                    {"name": "ph_Text", "components": [{"type": "Text"}]},
                    {"name": "ph_Text2", "components": [{"type": "Text"}]}]},
                {"name": "Buttons", "children": [
                    {"name": "TextButton", "active": false, "components": [{"type": "Button"}],
                     "children": [{"name": "Label", "components": [{"type": "Text"}]}]})" +
                                                                 (buttons.empty() ? "" : "," + buttons) + "]}]}]}");
    }
    static Object& Child(DialogInstance& dialog, const char* name)
    {
        return *GameObjectHelper::GetChildNamedGameObject(dialog.Owner(), name, true);
    }
    // What the player reads there; "-" for nothing.
    static std::string Read(DialogInstance& dialog, const char* name)
    {
        Object& child = Child(dialog, name);
        return child.IsActive() ? child.Get<engine::Text>()->text : "-";
    }
    static std::vector<Object*> Buttons(DialogInstance& dialog)
    {
        std::vector<Object*> shown;
        for (Object* button : Child(dialog, "Buttons").Children())
            if (button->IsActive()) shown.push_back(button);
        return shown;
    }
    static std::string Labels(DialogInstance& dialog)
    {
        std::string labels;
        for (Object* button : Buttons(dialog))
        {
            auto* label = button->GetInChildren<engine::Text>();
            labels += "[" + (label ? label->text : button->name) + "]";
        }
        return labels;
    }
    static void Press(DialogInstance& dialog, int button) { Buttons(dialog)[button]->Get<engine::Button>()->Click(); }

    // The answers that came.
    void Answered(DialogInstance& dialog) { answers.push_back({dialog.DialogResult, dialog.DialogResultCustom}); }
    DialogCallback Answer()
    {
        return {GameManager::Instance(), [this](DialogInstance& dialog) { Answered(dialog); }};
    }
    std::vector<std::pair<DialogResultType, int>> answers;
};

}

TEST_F(DialogTest, ARootThatIsCalledDialogIsNotItsOwnWindow)
{
    Write("resources/Dialog/Odd.template.json", R"({"name": "Dialog", "components": [{"type": "DialogInstance"}],
        "children": [{"name": "Backdrop"}, {"name": "Dialog", "active": false}]})");
    DialogInstance* dialog = DialogManager::Create("Odd");
    EXPECT_FALSE(dialog->IsShown);
    dialog->Show();
    EXPECT_TRUE(dialog->Owner().Find("Dialog")->IsActive());
}

TEST_F(DialogTest, SaysWhatItIsGivenAndHidesTheRest)
{
    DialogInstance& plain = *DialogManager::Show("", {.Text = "Hello", .Text2Key = "Missing"});
    EXPECT_EQ(Read(plain, "ph_Title"), "Untitled");
    EXPECT_EQ(Read(plain, "ph_Text"), "Hello");
    EXPECT_EQ(Read(plain, "ph_Text2"), "-");
    EXPECT_FALSE(Child(plain, "ph_Image").IsActive());

    DialogInstance& translated =
        *DialogManager::Show("NoSuchTemplate", {.TitleKey = "Speed", .TextKey = "Speed", .Text2Key = "Slow"});
    EXPECT_EQ(Read(translated, "ph_Title"), "Too fast!");
    EXPECT_EQ(Read(translated, "ph_Text"), "Too fast!");
    EXPECT_EQ(Read(translated, "ph_Text2"), "Slow down.");
    EXPECT_EQ(DialogManager::Count(), 2);
}

TEST_F(DialogTest, OffersTheButtonsThatAreAskedForAndTellsWhichWasPressed)
{
    using enum DialogButtonsType;
    using Result = DialogResultType;
    const std::vector<LocalisableText> names{{false, "A"}, {true, "Slow"}, {false, "C"}};
    struct
    {
        DialogButtonsType buttons;
        const char* labels;
        int press;
        Result result;
        int custom;
    } cases[] = {
        {Ok, "[OkButton]", 0, Result::Ok, 0},
        {OkCancel, "[Fine][Back]", 1, Result::Cancel, 0}, // the template has only one of the two
        {Cancel, "[Back]", 0, Result::Cancel, 0},
        {YesNo, "[Yes][No]", 0, Result::Yes, 0},
        {YesNo, "[Yes][No]", 1, Result::No, 0},
        {Text, "[A][Slow down.][C]", 2, Result::Custom, 2},
    };
    for (const auto& c : cases)
    {
        engine::Ref<DialogInstance> dialog =
            DialogManager::Show("", {.DoneCallback = Answer(), .Buttons = c.buttons, .ButtonText = names});
        EXPECT_EQ(Labels(*dialog), c.labels);
        Press(*dialog, c.press);
        ASSERT_EQ(answers.size(), 1u) << c.labels;
        EXPECT_EQ(answers[0], std::pair(c.result, c.custom)) << c.labels;
        answers.clear();
        EXPECT_EQ(DialogManager::Count(), 0);
        Frames(1);
        EXPECT_FALSE(dialog);
    }
}

TEST_F(DialogTest, OneInTheSceneIsShownAgainAndGivesWayToAnother)
{
    const Object& window = *engine::resources::Load<Object>("Dialog/GeneralMessage");
    auto& first = *engine::Instantiate(window).Get<DialogInstance>();
    auto& second = *engine::Instantiate(window).Get<DialogInstance>();
    first.DoneOk(); // not shown: nothing happens
    EXPECT_EQ(DialogManager::Count(), 0);

    for (int i = 0; i < 2; ++i)
    {
        first.Show({.DoneCallback = Answer(), .Buttons = DialogButtonsType::YesNo, .DestroyOnClose = false});
        EXPECT_EQ(Labels(first), "[Yes][No]");
        first.SwapTo(&second);
        Frames(1);
        EXPECT_FALSE(first.Target->IsActive());
        EXPECT_TRUE(second.IsShown && second.Target->IsActive());
        EXPECT_EQ(DialogManager::Count(), 1);
        second.Done();
        second.Done();
        EXPECT_EQ(DialogManager::Count(), 0);
    }
    EXPECT_EQ(answers.size(), 2u);

    first.Show(
        {.DoneCallback = {&first, [&](DialogInstance& dialog) { dialog.SwapTo(&second); }}, .DestroyOnClose = false});
    first.DoneOk(); // the answer leads on
    EXPECT_TRUE(!first.IsShown && second.IsShown);
    second.Done();
    first.Show();
    engine::Destroy(&first.Owner());
    Frames(1);
    EXPECT_EQ(DialogManager::Count(), 0);
}

TEST_F(DialogTest, TheLastOneOpenedLiesOnTopAndOnlyThoseThatAreSeenCount)
{
    WriteScene("Shop", R"(
        {"name": "Dialogs", "components": [{"type": "DialogManager"}]},
        {"name": "Room", "children": [{"name": "Offer", "active": false, "template": "Dialog/GeneralMessage"}]},
        {"name": "Menu", "template": "Dialog/GeneralMessage"})");
    LoadScene("Shop");
    auto order = [](DialogInstance& dialog) { return dialog.Get<engine::Canvas>()->order; };
    Object& room = *engine::FindObject("Room");
    auto& offer = *room.Children()[0]->Get<DialogInstance>();
    auto& menu = *engine::FindObject("Menu")->Get<DialogInstance>();
    menu.Show();
    offer.Show(); // is switched off
    DialogInstance& made = *DialogManager::Show("", {});
    EXPECT_TRUE(order(menu) < order(offer) && order(offer) < order(made));
    menu.Done();
    menu.Show();
    EXPECT_GT(order(menu), order(made));
    EXPECT_EQ(DialogManager::Count(), 3);
    made.Done();

    room.SetActive(false);
    EXPECT_EQ(DialogManager::Count(), 1);
    engine::log::Capture log;
    offer.Show();
    EXPECT_TRUE(log.Contains("/Room/Offer: the dialog can't be seen"));
    engine::FindObject("Dialogs")->SetActive(false);
    EXPECT_FALSE(DialogManager::Show("", {}));
    EXPECT_TRUE(log.Contains("/Dialogs is switched off"));
    menu.Done();
    EXPECT_EQ(DialogManager::Count(), 0);
    menu.Show();
    EXPECT_EQ(order(menu), 0) << "no higher than it has to be";
}

TEST_F(DialogTest, TapsAndButtonsLeadFromOneToTheNext)
{
    WriteScene("Pages", R"(
        {"name": "A", "template": "Dialog/GeneralMessage", "set": {"DialogInstance.ShowOnStart": true}},
        {"name": "B", "template": "Dialog/GeneralMessage"}, {"name": "C", "template": "Dialog/GeneralMessage"},
        {"name": "Tap", "components": [{"type": "OnMouseClickOrTapSwapDialogInstance", "Source": "/A", "Target": "/B"}]},
        {"name": "Button", "components": [{"type": "Button"},
            {"type": "OnButtonClickSwapDialogInstance", "Source": "/B", "Target": "/C"}]})");
    LoadScene("Pages");
    auto shown = [] {
        std::string names;
        for (auto* dialog : engine::FindComponents<DialogInstance>())
            if (dialog->IsShown) names += dialog->Owner().name;
        return names;
    };
    auto* button = engine::FindObject("Button")->Get<engine::Button>();
    button->Click(); // B is not open
    EXPECT_EQ(shown(), "A");
    engine::input::SendTouch(1, engine::input::Phase::Began, {5, 5});
    Frames(1);
    EXPECT_EQ(shown(), "B");
    button->Click();
    EXPECT_EQ(shown(), "C");
}

TEST_F(DialogTest, TheGameHearsOfEachOkOnce)
{
    int closed = 0;
    DialogInstance::ClosedWithOk.Add(GameManager::Instance(), [&] { ++closed; });
    DialogInstance& dialog = *DialogManager::Show("", {.DoneCallback = Answer()});
    dialog.DoneOk();
    dialog.DoneOk();
    EXPECT_FALSE(dialog.IsShown);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(answers.size(), 1u);
    DialogManager::Show("", {})->DoneCancel();
    EXPECT_EQ(closed, 1);
}

TEST_F(DialogTest, TakesContentOfItsCaller)
{
    Write("resources/Dialog/Content/Prize.template.json", R"({"name": "Prize"})");
    DialogInstance& dialog = *DialogManager::Create("", {.Name = "Prize", .SiblingIndex = 1});
    ASSERT_TRUE(dialog.CustomContentItem);
    EXPECT_EQ(dialog.CustomContentItem->name, "Prize");
    EXPECT_EQ(dialog.CustomContentItem->SiblingIndex(), 1);
}

TEST_F(DialogTest, ShowsSomethingOnceForEachInstallation)
{
    EXPECT_TRUE(DialogManager::ShowOnce("Welcome", "", {.Text = "Hello"}));
    EXPECT_FALSE(DialogManager::ShowOnce("Welcome", "", {.Text = "Hello"}));
    Start();
    engine::log::Capture log;
    EXPECT_FALSE(DialogManager::Show("", {})); // the scene has no manager
    EXPECT_TRUE(log.Contains("DialogManager"));
    EXPECT_FALSE(DialogManager::ShowOnce("Tips", "", {}));
    engine::CreateObject("Dialogs").Add<DialogManager>();
    EXPECT_FALSE(DialogManager::ShowOnce("Welcome", "", {.Text = "Hello"}));
    EXPECT_TRUE(DialogManager::ShowOnce("Tips", "", {.Text = "Hello"}));
}
