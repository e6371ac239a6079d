// What buttons do, how their parts follow their state, and texts that keep in proportion.

#include "engine/app/app.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/interface.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "framework/buttons/button_actions.h"
#include "framework/display/text_sizing.h"
#include "support/game_test.h"

using namespace framework;
using engine::Object;

namespace
{
class ButtonTest : public GameTest
{
protected:
    ButtonTest() { engine::screen::SetSize(1920, 1080); }

    // Below a canvas: a unit is a pixel.
    void Show(const std::string& elements)
    {
        WriteScene("Screen",
                   R"({"name": "Canvas", "components": [{"type": "Canvas"}], "children": [)" + elements + "]}");
        LoadScene("Screen");
    }
    static void Click(const char* button) { engine::FindObject(button)->Get<engine::Button>()->Click(); }
};
}

TEST_F(ButtonTest, LoadsScenesAndPages)
{
    WriteScene("Garage", "");
    WriteScene("GameOver", R"({"name": "Leave", "components": [{"type": "Button"},
        {"type": "OnButtonClickLoadScene", "SceneName": "Garage"}]})");
    Show(R"({"name": "Page", "components": [{"type": "Button"},
        {"type": "OnButtonClickLoadUrl", "AndroidUrl": "https://example.org/"}]})");
    Click("Page");
    EXPECT_EQ(engine::app::OpenedWebPages().back(), "https://example.org/");

    engine::scenes::Add("GameOver"); // over the level that stands still
    Frames(2);
    engine::scenes::SetActive("GameOver");
    engine::time::Hold(engine::CreateObject("Pause"), 0);
    std::string left;
    const auto handler = OnButtonClickLoadScene::Leaving.Add(nullptr, [&](const std::string& to) { left = to; });
    Click("Leave");
    OnButtonClickLoadScene::Leaving.Remove(handler);
    EXPECT_EQ(left, "Garage");
    Frames(2);
    EXPECT_EQ(engine::time::Scale(), 1);
    EXPECT_EQ(engine::scenes::All().size(), 1u);
    EXPECT_TRUE(engine::scenes::IsLoaded("Garage"));
}

TEST_F(ButtonTest, ItsPartsFollowItsState)
{
    Show(
        R"({"name": "Button", "components": [{"type": "Box", "size": [200, 100]}, {"type": "Image", "color": "#ffffff"},
            {"type": "Button"}, {"type": "SyncStateImageColors", "Images": ["."], "DisabledColor": "#000000",
             "HighlightedColor": "#00ff00", "PressedColor": "#ff0000"},
            {"type": "SyncStateTextColors", "DisabledTextColor": "#000000", "PressedTextColor": "#0000ff"}],
          "children": [{"name": "Label", "components": [{"type": "Text", "color": "#ffff00"}]}]})");
    Object& button = *engine::FindObject("Button");
    auto colors = [&] {
        const engine::Color image = button.Get<engine::Image>()->color,
                            text = button.GetInChildren<engine::Text>()->color;
        return fmt::format("{}{}{} {}{}{}", image.r, image.g, image.b, text.r, text.g, text.b);
    };
    EXPECT_EQ(colors(), "111 110");
    engine::input::SendMouse(engine::Vector2(960, 540));
    Frames(2);
    EXPECT_EQ(colors(), "010 111");
    const int finger = engine::ui::Hold("Button");
    Frames(2);
    EXPECT_EQ(colors(), "100 001");
    EXPECT_EQ(button.GetInChildren<engine::Text>()->shadow.color.a, 0); // it has none
    engine::ui::Release(finger);
    button.Get<engine::Button>()->SetInteractable(false);
    Frames(2);
    EXPECT_EQ(colors(), "000 000");
}

TEST_F(ButtonTest, TextsAndGridsKeepInProportion)
{
    engine::screen::SetDpi(540); // a screen 2 inches high
    Show(
        R"({"name": "Long", "components": [{"type": "Box", "size": [200, 40]}, {"type": "Text", "text": "A very long label", "wrap": false}]},
        {"name": "Short", "components": [{"type": "Box", "size": [200, 40]}, {"type": "Text", "text": "No", "bestFit": true}]},
        {"name": "Match", "components": [{"type": "MatchTextSizes", "Run": "OnStart", "TextComponents": ["/Canvas/Long", "/Canvas/Short"]}]},
        {"name": "Hint", "components": [{"type": "Text", "size": 13}, {"type": "ScaleTextBasedOnScreenSize", "ReferenceSizeInInches": 3}]},
        {"name": "Grid", "components": [{"type": "Box", "size": [330, 100]}, {"type": "GridlayoutSizeWidthToFill"},
            {"type": "GridLayout", "columns": 3, "spacing": [10, 10], "cellSize": [50, 60]}]})");
    auto text = [](const char* name) { return engine::FindObject(name)->Get<engine::Text>(); };
    EXPECT_LT(text("Short")->UsedSize(), 30);
    EXPECT_EQ(text("Short")->UsedSize(), text("Long")->UsedSize());
    EXPECT_EQ(text("Hint")->size, 20); // 19.5, in whole units
    auto& scaling = *engine::FindObject("Hint")->Get<ScaleTextBasedOnScreenSize>();
    scaling.ScreenDpiEditForTesting = 270; // a screen twice as high
    scaling.RunAgain();
    EXPECT_EQ(text("Hint")->size, 10);
    EXPECT_EQ(engine::FindObject("Grid")->Get<engine::GridLayout>()->cellSize, engine::Vector2(96, 60));

    GradientText gradient;
    gradient.TopColor = {1, 1, 1, 1};
    engine::DrawPoint points[] = {{{0, 30}, {}}, {{5, 10}, {}}, {{9, 20}, {}}};
    static_cast<engine::DrawEffect&>(gradient).Change(points);
    EXPECT_EQ(points[0].color.r, 1);
    EXPECT_EQ(points[1].color.r, 0);
    EXPECT_EQ(points[2].color.r, 0.5f);
}
