// Elements of older screens that follow the device, the language, or a finger.

#include "engine/app/screen.h"
#include "engine/render/mesh_renderer.h"
#include "engine/ui/box.h"
#include "engine/ui/canvas.h"
#include "framework/localisation/global_localisation.h"
#include "older/screens/language_sizes.h"
#include "older/screens/screen_parts.h"
#include "older/screens/screen_sizes.h"
#include "older/screens/scroll_to_element.h"
#include "older/screens/small_displays.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"

namespace
{

class OlderElements : public EngineTest
{
protected:
    OlderElements()
    {
        scenes::Load("ScratchCard"); // which has the services
        Frames(3);
    }
    template <class T>
    static T& Add(const char* name = "Element")
    {
        Object& object = CreateObject(name);
        object.Add<Box>();
        return object.Add<T>();
    }

    ScriptedServices services;
};

}

TEST_F(OlderElements, StandElsewhereOnLargeScreensAndAreLargerOnWeakDevices)
{
    const struct
    {
        int width;
        bool setAnchorPosition, isNotice, moves, grows;
    } cases[]{{320, false, false, false, false},
              {6000, false, false, true, false},
              {6000, true, false, false, true},
              {6000, false, true, true, true}};
    for (const auto& c : cases)
    {
        screen::SetSize(c.width, c.width * 9 / 16);
        auto& changer = Add<IpadPositionChanger>();
        const Box& box = *changer.Get<Box>();
        const Vector2 size = box.size;
        std::tie(changer.xposition, changer.yposition, changer.width, changer.height) = std::tuple(7, 8, 900, 300);
        changer.setAnchorPosition = c.setAnchorPosition;
        changer.isIngameNotificationPanel = c.isNotice;
        auto& scaled = Add<AdjustScaleForTab>();
        scaled.xScale = 2;
        Frames(2);
        EXPECT_EQ(box.position, c.moves ? Vector2(7, 8) : Vector2(0));
        EXPECT_EQ(box.size, c.grows ? Vector2(900, 300) : size);
        EXPECT_EQ(scaled.Owner().LocalScale().x, c.width > 320 ? 2 : 1);
    }
    for (const int memory : {2048, 2049})
    {
        services.device.memory = memory;
        auto& scaled = Add<AdjustScaleForLowEnd>();
        scaled.yScale = 3;
        Frames(2);
        EXPECT_EQ(scaled.Owner().LocalScale().y, memory == 2048 ? 3 : 1) << memory;
    }
}

TEST_F(OlderElements, FollowTheLanguage)
{
    GlobalLocalisation::SetLanguage("English");
    int changes = 0;
    LocalisationListener::localisationChanged.push_back([&] { ++changes; });
    CreateObject("Listener").Add<LocalisationListener>();
    auto& text = Add<Text>("Words");
    text.bestFit = true;
    std::tie(text.size, text.minSize, text.maxSize) = std::tuple(30, 12, 44);
    auto& fixer = text.Owner().Add<LocalisationFixerScript>();
    fixer.japaneseRemoveBestFit = true;
    fixer.LanguageNameJapanese = "French"; // the game speaks no Japanese
    Frames(2);
    EXPECT_TRUE(text.bestFit);

    GlobalLocalisation::SetLanguage("French");
    Frames(2);
    EXPECT_FALSE(text.bestFit);
    EXPECT_EQ(text.size, 28);
    auto& wide = Add<FrenchlanguageFitter>("Wide");
    wide.width = 640;
    Frames(2);
    EXPECT_EQ(wide.Get<Box>()->size.x, 640);

    GlobalLocalisation::SetLanguage("Arabic");
    auto& large = Add<ArabicTextSizeSetter>("Large");
    large.size = 1.5f;
    Frames(2);
    EXPECT_TRUE(text.bestFit);
    EXPECT_EQ(std::pair(text.minSize, text.maxSize), std::pair(12.0f, 44.0f)) << "as it was";
    EXPECT_LT(text.lineSpacing, 0);
    EXPECT_EQ(large.Owner().LocalScale(), Vector3(1.5f));

    GlobalLocalisation::SetLanguage("English");
    Frames(2);
    EXPECT_GT(text.lineSpacing, 0);
    EXPECT_EQ(changes, 3);
    LocalisationListener::localisationChanged.clear();
}

TEST_F(OlderElements, AListGlidesToTheElementThatWasChosenAndThenLiesStill)
{
    Object& window = CreateObject("List");
    window.Add<Canvas>();
    auto& view = window.Add<ScrollView>();
    Object& content = CreateObject("Content", &window);
    view.content = &content.Add<Box>();
    view.ends = ScrollView::Ends::Open;
    for (int i = 0; i < 5; ++i)
    {
        auto& element = CreateObject("Element", &content).Add<Box>();
        element.size = {100, 50};
        element.position = {i * 100.0f, 0};
    }
    auto& list = window.Add<ScrollRectSnapElement>();
    Frames(1);
    list.currentIndex = 3;
    list.CanMove = true;
    Seconds(0.2f);
    EXPECT_TRUE(list.CanMove);
    EXPECT_LT(view.content->position.x, 0);
    Seconds(4);
    EXPECT_NEAR(view.content->position.x, -150, 0.1f);
    EXPECT_FALSE(list.CanMove) << "a finger may take it elsewhere";
    list.ScrollToElementByIndex(99); // from an older save
    EXPECT_EQ(list.currentIndex, 4);
}

TEST_F(OlderElements, AModelGetsItsMaterialAlsoWhereNothingLiesOnTheGround)
{
    const log::Capture log;
    Material paint;
    Object& balloon = CreateObject("Balloon");
    auto& shown = balloon.Add<MeshRenderer>();
    const std::unique_ptr<Model> model = Model::Box(Vector3(1), {1, 1, 1, 1});
    shown.model = model.get();
    balloon.Add<MaterialHack>().m = &paint;
    Frames(2);
    EXPECT_EQ(shown.SharedMaterial(), &paint);
    EXPECT_TRUE(log.Contains("No projector found."));
    EXPECT_FALSE(log.Contains("No mesh renderer found."));
}

TEST_F(OlderElements, ABadgeGoesOnceSomebodyHasLooked)
{
    for (const bool wasSeen : {false, true})
    {
        auto& badge = Add<engine::Group>("Badge");
        auto& news = badge.Owner().Add<NewIconBlip>();
        news.Key = "badge_of_test";
        badge.Owner().SetActive(false);
        badge.Owner().SetActive(true);
        Frames(1);
        EXPECT_EQ(badge.opacity, wasSeen ? 0 : 1);
        news.tapcounter = 0; // that it is stored is what counts
        news.UpdateBlip();
        EXPECT_EQ(badge.opacity, 0);
    }
}
