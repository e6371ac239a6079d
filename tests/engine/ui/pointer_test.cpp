// Which elements hear of a finger: covering, bubbling, several fingers, drags, hidden elements, keys and scripts.

#include "engine/ui/button.h"
#include "engine/ui/group.h"
#include "engine/ui/key_binding.h"
#include "engine/ui/mask.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/scroll_view.h"
#include "support/interface_test.h"

using namespace engine;
using input::Phase;

namespace
{

class Pedal : public Component
{
    COMPONENT(Pedal)

    void Note(const std::string& text) { notes.push_back(Owner().name + " " + text); }
    void OnPointerDown(const Pointer& pointer) override { Note("down " + std::to_string(pointer.finger)); }
    void OnPointerUp(const Pointer& pointer) override { Note("up " + std::to_string(pointer.finger)); }
    void OnPointerClick(const Pointer&) override { Note("click"); }
};

class Wheel : public Component
{
    COMPONENT(Wheel)

    void OnDrag(const Pointer& pointer) override
    {
        notes.push_back(Owner().name + " to " + std::to_string(static_cast<int>(pointer.position.x)));
    }
};

class Doormat : public Component
{
    COMPONENT(Doormat)

    void OnPointerEnter(const Pointer& pointer) override { Note("entered", pointer); }
    void OnPointerExit(const Pointer& pointer) override { Note("left", pointer); }
    void Note(const std::string& what, const Pointer& pointer)
    {
        notes.push_back(fmt::format("{} {} by {}", Owner().name, what, pointer.finger));
    }
};

class PointerTest : public InterfaceTest
{
protected:
    Object& AddPedal(const std::string& name, Rect area, Object* parent = nullptr)
    {
        Object& object = Add(name, area, parent);
        object.Add<Pedal>();
        return object;
    }
};

}

TEST_F(PointerTest, TheNearestListenerAboveTheTopmostElementHears)
{
    Object& gas = AddPedal("gas", {100, 100, 200, 200});
    Add("icon", {50, 50, 50, 50}, &gas);
    Tap({160, 160});
    EXPECT_EQ(Taken(), (Notes{"gas down 1", "gas up 1", "gas click"})) << "through its icon";
    Touch(1, Phase::Began, {160, 160});
    EXPECT_TRUE(ui::IsPointerOverInterface(1));
    Touch(1, Phase::Moved, {900, 900});
    EXPECT_FALSE(ui::IsPointerOverInterface(1));
    Touch(1, Phase::Ended, {900, 900});
    EXPECT_EQ(Taken(), (Notes{"gas down 1", "gas up 1"})) << "no click beside it";

    Object& dialog = Add("dialog", {0, 0, 1920, 1080});
    Tap({160, 160});
    EXPECT_EQ(Taken(), Notes{}) << "covered";
    dialog.SetLocalScale(Vector3(0));
    Tap({160, 160});
    EXPECT_EQ(Taken().size(), 3u) << "a dialog that has still to grow covers nothing";
    dialog.SetLocalScale(Vector3(1));
    auto& group = dialog.Add<engine::Group>();
    group.blocksPointer = false;
    Tap({160, 160});
    EXPECT_EQ(Taken().size(), 3u) << "fingers pass through the group";
    group.blocksPointer = true;
    dialog.Get<Image>()->catchesPointer = false;
    Object& window = Add("window", {0, 0, 100, 100}, &dialog);
    window.Add<Mask>();
    Add("content", {0, 0, 500, 500}, &window);
    Tap({160, 160});
    EXPECT_EQ(Taken().size(), 3u) << "what a mask cuts off catches nothing";
}

TEST_F(PointerTest, EveryFingerHoldsItsOwnElementUntilThatIsHidden)
{
    AddPedal("gas", {0, 0, 100, 100});
    Object& brake = AddPedal("brake", {200, 0, 100, 100});
    Object& wheel = Add("wheel", {1000, 0, 300, 300});
    wheel.Add<Wheel>();
    Touch(1, Phase::Began, {50, 50});
    Touch(2, Phase::Began, {250, 50});
    Touch(3, Phase::Began, {1100, 50});
    Touch(3, Phase::Moved, {1101, 50});
    Touch(3, Phase::Moved, {250, 900}); // far away from the wheel, over nothing
    EXPECT_EQ(Taken(), (Notes{"gas down 1", "brake down 2", "wheel to 1101", "wheel to 250"}));

    brake.SetActive(false);
    wheel.SetActive(false);
    Frames(1);
    EXPECT_EQ(Taken(), Notes{"brake up 2"});
    brake.SetActive(true);
    wheel.SetActive(true);
    Touch(3, Phase::Moved, {1100, 50});
    Touch(2, Phase::Ended, {250, 50});
    Touch(1, Phase::Ended, {50, 50});
    EXPECT_EQ(Taken(), (Notes{"gas up 1", "gas click"})) << "the hold does not come back";
}

TEST_F(PointerTest, FingersComeAndGoOverElements)
{
    Object& house = Add("house", {0, 0, 300, 300});
    house.Add<Doormat>();
    Add("picture", {0, 0, 100, 100}, &house);
    Object& garden = Add("garden", {300, 0, 300, 300});
    garden.Add<Doormat>();
    Touch(1, Phase::Began, {50, 50});
    Touch(1, Phase::Moved, {250, 50}); // from the picture to the wall
    EXPECT_EQ(Taken(), Notes{"house entered by 1"});
    Touch(2, Phase::Began, {350, 50});
    Touch(1, Phase::Moved, {350, 50});
    Touch(2, Phase::Ended, {350, 50});
    EXPECT_EQ(Taken(), (Notes{"garden entered by 2", "house left by 1", "garden entered by 1", "garden left by 2"}));
    garden.SetActive(false);
    Frames(1);
    Touch(1, Phase::Ended, {350, 50});
    EXPECT_EQ(Taken(), Notes{"garden left by 1"}) << "hidden under the finger";
}

TEST_F(PointerTest, AListIsDraggedByItsButtons)
{
    Object& list = Add("list", {0, 0, 300, 300});
    auto& view = list.Add<ScrollView>();
    Object& content = Add("content", {0, 0, 300, 1000}, &list);
    view.content = *content.Get<Box>();
    AddPedal("entry", {0, 0, 300, 100}, &content);
    Touch(1, Phase::Began, {50, 50});
    Touch(1, Phase::Moved, {50, 45});
    Touch(1, Phase::Ended, {50, 45});
    EXPECT_EQ(Taken(), (Notes{"entry down 1", "entry up 1", "entry click"})) << "a tap may tremble";
    EXPECT_EQ(content.Get<Box>()->position.y, 0);

    Touch(1, Phase::Began, {50, 250 - 200});
    Touch(1, Phase::Moved, {50, 30});
    Touch(1, Phase::Moved, {50, -70});
    Touch(1, Phase::Ended, {50, -70});
    EXPECT_EQ(Taken(), (Notes{"entry down 1", "entry up 1"}));
    EXPECT_LT(content.Get<Box>()->position.y, -50);
}

TEST_F(PointerTest, ScriptsPressWhatAPlayerCouldPress)
{
    Object& play = Add("Play", {100, 100, 200, 100});
    int clicks = 0;
    play.Add<Button>().clicked.Add(&play, [&] { ++clicks; });
    EXPECT_TRUE(ui::Press("/Canvas/Play"));
    Frames(3);
    EXPECT_TRUE(ui::Press("Play"));
    Frames(3);
    EXPECT_EQ(clicks, 2);

    struct Case
    {
        std::string reason;
        std::function<void()> make, undo;
    };
    Object& cover = Add("Cover", {0, 0, 1920, 1080});
    cover.SetActive(false);
    for (const Case& each : {
             Case{"covered by /Canvas/Cover", [&] { cover.SetActive(true); }, [&] { cover.SetActive(false); }},
             Case{"no such element", [&] { play.SetActive(false); }, [&] { play.SetActive(true); }},
             Case{"not interactable", [&] { play.Get<Button>()->interactable = false; },
                  [&] { play.Get<Button>()->interactable = true; }},
             Case{"outside the screen", [&] { play.Get<Box>()->position.x = -500; },
                  [&] { play.Get<Box>()->position.x = 100; }},
         })
    {
        each.make();
        log::Capture log;
        EXPECT_FALSE(ui::Press("Play")) << each.reason;
        EXPECT_TRUE(log.Contains(each.reason)) << each.reason;
        Frames(2);
        each.undo();
    }
    EXPECT_EQ(clicks, 2);
}

TEST_F(PointerTest, AKeyHoldsItsElementLikeAFinger)
{
    Object& gas = AddPedal("gas", {0, 0, 100, 100});
    gas.Add<KeyBinding>().keys = {"W", "Up"};
    input::SendKey("Up", true);
    Frames(5);
    EXPECT_EQ(Taken().size(), 1u);
    input::SendKey("Up", false);
    Frames(2);
    EXPECT_EQ(Taken().size(), 2u);
    for (bool isPedal : {false, true})
    {
        gas.Get<KeyBinding>()->isPedal = isPedal;
        Object& dialog = Add("dialog", {0, 0, 1920, 1080});
        input::SendKey("Up", true);
        Frames(3);
        EXPECT_EQ(Taken(), Notes{}) << "behind a dialog";
        dialog.Destroy();
        Frames(3);
        EXPECT_EQ(Taken().size(), isPedal ? 1u : 0u);
        input::SendKey("Up", false);
        Frames(2);
        Taken();
    }
}

TEST_F(PointerTest, AKeyReachesItsPedalAlsoWhileTheWindowChangesItsSize)
{
    Object& gas = AddPedal("gas", {1800, 0, 100, 100});
    gas.Get<Box>()->anchors = *Anchors::Named("BottomRight");
    gas.Get<Box>()->position = {-20, 0};
    gas.Add<KeyBinding>().keys = {"Up"};
    gas.Get<KeyBinding>()->isPedal = true;
    for (const int framesBetween : {-1, 0, 1, 20})
    {
        screen::SetSize(1920, 1080);
        Frames(5);
        if (framesBetween < 0) screen::SetSize(2560, 1080), Frames(1);
        input::SendKey("Up", true);
        if (framesBetween >= 0) Frames(framesBetween), screen::SetSize(2560, 1080);
        Frames(5);
        EXPECT_EQ(Taken().size(), 1u) << framesBetween;
        input::SendKey("Up", false);
        Frames(2);
        EXPECT_FALSE(Taken().empty()) << framesBetween;
    }
}

TEST_F(PointerTest, EventsListenOnlyToWhatIsWired)
{
    Object& list = Add("list", {0, 0, 300, 300});
    list.Add<Wheel>();
    Object& entry = Add("entry", {0, 0, 300, 300}, &list);
    auto& events = entry.Add<PointerEvents>();
    events.pressed.Add(&entry, [](const Pointer&) { notes.push_back("pressed"); });
    Touch(1, Phase::Began, {50, 50});
    Touch(1, Phase::Moved, {150, 50});
    EXPECT_EQ(Taken(), (Notes{"pressed", "list to 150"}));
}

TEST_F(PointerTest, OneDecisionLeadsNoFurtherThanThePlayerMeant)
{
    Object &page = Add("page", {0, 0, 200, 200}), &next = Add("next", {0, 0, 200, 200}),
           &other = Add("other", {300, 0, 100, 100});
    for (Object* one : {&page, &next, &other})
    {
        auto& button = one->Add<Button>();
        button.clicked.Add(&button, [&, one] {
            notes.push_back(one->name);
            page.SetActive(false);
            next.SetActive(true);
        });
    }
    next.SetActive(false);
    auto tap = [&](int finger, Vector2 at) {
        for (Phase phase : {Phase::Began, Phase::Ended}) input::SendTouch(finger, phase, at);
    };
    Seconds(1);
    tap(1, {50, 50});
    tap(2, {350, 50});
    Frames(7);
    EXPECT_EQ(Taken(), Notes{"page"}) << "two fingers in one frame";
    tap(1, {50, 50});
    Frames(3);
    EXPECT_EQ(Taken(), Notes{}) << "a double click";
    Seconds(0.4f);
    tap(1, {50, 50});
    Frames(3);
    EXPECT_EQ(Taken(), Notes{"next"});
}

TEST_F(PointerTest, KeysThatGoUpInOneFrameAllCount)
{
    const auto add = [&](const char* key, Rect area) -> Button& {
        Object& object = Add(key, area);
        object.Add<KeyBinding>().keys = {key};
        return object.Add<Button>();
    };
    add("W", {0, 0, 100, 100}); // a pedal
    for (const char* key : {"Q", "H", "L"})
    {
        auto& button = add(key, {200 + 100 * float(notes.size()), 0, 90, 90});
        button.clicked.Add(&button, [&, key] { notes.push_back(key); });
        notes.push_back("");
    }
    notes.clear();
    for (const bool isDown : {true, false})
    {
        for (const char* key : {"W", "Q", "H", "L"}) input::SendKey(key, isDown);
        Frames(4);
    }
    EXPECT_EQ(Taken(), (Notes{"Q", "H", "L"}));
}
