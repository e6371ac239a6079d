#include "support/engine_test.h"
#include "ui/popups/popup_manager.h"

class PopupManagerTest : public EngineTest
{
protected:
    // Templates stand switched off, so that they are no popups themselves.
    template <class T>
    Object& Template(std::string name, int priority = 0)
    {
        Object& object = CreateObject(std::move(name));
        object.SetActive(false);
        auto& popup = object.Add<T>();
        if constexpr (std::is_same_v<T, OverlayPopup>) popup.priority = priority;
        return object;
    }
    Ref<Object> Canvas(const char* name)
    {
        Object& canvas = CreateObject(name);
        canvas.Add<PopupCanvas>();
        return canvas;
    }
    // "A B": the popups below a canvas, in the order in which they appeared.
    static std::string Shown(const Object& canvas)
    {
        std::string names;
        for (const Object* child : canvas.Children())
            names += (names.empty() ? "" : " ") + child->name.substr(0, child->name.find('('));
        return names;
    }

    PopupManager& manager = CreateObject("Popups").Add<PopupManager>();
};

TEST_F(PopupManagerTest, PlainPopupsComeOneAfterTheOther)
{
    Object &first = Template<Popup>("First"), &second = Template<Popup>("Second"), &last = Template<Popup>("Last");
    manager.AddPopup(first);
    EXPECT_FALSE(manager.IsPopupOpen()); // there is nowhere to show it yet
    const Ref<Object> canvas = Canvas("Canvas");
    manager.AddPopup(second);
    manager.AddPopup(last, PopupOpenMode::NEXT_FRAME);
    for (const char* expected : {"First", "Second", "Last"})
    {
        Frames(2);
        ASSERT_EQ(Shown(*canvas), expected);
        canvas->GetInChildren<Popup>()->Close();
    }
    Frames(2);
    EXPECT_EQ(Shown(*canvas), "");
    EXPECT_FALSE(manager.IsPopupOpen());
}

TEST_F(PopupManagerTest, OverlaysPileUpByPriority)
{
    const Ref<Object> canvas = Canvas("Canvas");
    manager.AddPopup(Template<OverlayPopup>("Five", 5));
    manager.AddPopup(Template<OverlayPopup>("NewerFive", 5));
    manager.AddPopup(Template<OverlayPopup>("Three", 3)); // lies below both, so it waits
    Frames(2);
    EXPECT_EQ(Shown(*canvas), "Five NewerFive");

    canvas->Children()[0]->Get<Popup>()->Close(); // a lower one may close first, and is not waited for
    Frames(2);
    EXPECT_EQ(Shown(*canvas), "NewerFive");
    canvas->Children()[0]->Get<Popup>()->Close();
    Frames(2);
    EXPECT_EQ(Shown(*canvas), "Three");
}

TEST_F(PopupManagerTest, TheNewestCanvasThatIsAliveShowsThem)
{
    const Ref<Object> menu = Canvas("Menu"), settings = Canvas("Settings"), help = Canvas("Help");
    Destroy(settings.Get()); // one that is covered may go too
    Destroy(help.Get());
    Frames(1);
    manager.AddPopup(Template<Popup>("Offer"));
    EXPECT_EQ(Shown(*menu), "Offer");
}
