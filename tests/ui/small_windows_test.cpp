// In the smallest windows, and in the longest language, every text of the interface can be read, and every button hit.

#include "engine/app/screen.h"
#include "engine/storage/preferences.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"
#include "support/engine_test.h"

namespace
{

// Loads the listed screens in several small windows and measures what is on them. One test turns
// the size of each visible text into pixels, the other takes the size of whatever catches a tap in
// canvas units. Both set the window size before loading a scene, so that the layout is made for
// it.
struct Window
{
    int width, height;
};

// Both tests go through this list, so a new screen is measured once its scene name is added here.
constexpr const char* Screens[] = {"Main_Menu_Day", "Campus_Menu", "Level_Select", "FreeDrive_Menu", "Challenge_Menu",
                                   "Store",         "Rewards",     "Garage",       "InterimScreen",  "GameOver",
                                   "RaceEnd",       "RaceResults", "Level_1"};

class SmallWindows : public EngineTest, public testing::WithParamInterface<Window>
{
};

// Also what a screen shows only now and then.
void ShowAll(Object& object)
{
    object.SetActive(true);
    // Walks over a copy of the children, as waking an object may add or remove some while the loop
    // runs.
    for (Object* child : std::vector(object.Children())) ShowAll(*child);
}

}

TEST_P(SmallWindows, ShowNoTextBelowTenPixels)
{
    screen::SetSize(GetParam().width, GetParam().height);
    preferences::SetText("Language", "German");
    for (const char* scene : Screens)
    {
        scenes::Load(scene);
        Seconds(2);
        for (Text* text : FindComponents<Text>())
        {
            const Canvas* canvas = Canvas::Of(text->Owner());
            if (!canvas || canvas->where != Canvas::Where::Screen || text->text.empty() || !ui::IsShown(text->Owner()))
                continue;
            // The scale of the canvas is divided out here, because ScaleFactor brings it in again
            // below. A text of 20 units at scale 1 on a canvas with factor 0.5 comes to 10 pixels.
            const float scale = text->Owner().Scale().x / canvas->Owner().Scale().x;
            EXPECT_GT(text->UsedSize() * scale * canvas->ScaleFactor(), 9.9f)
                << scene << text->Owner().Path() << text->text;
        }
    }
}

TEST_P(SmallWindows, LeaveRoomForAFingerOnAllThatIsTapped)
{
    screen::SetSize(GetParam().width, GetParam().height);
    for (const char* scene : Screens)
    {
        scenes::Load(scene);
        Seconds(0.5f);
        for (Canvas* canvas : FindComponents<Canvas>()) ShowAll(canvas->Owner());
        // Objects that were just switched on have no valid sizes until the layout has run.
        ui::UpdateLayout();
        std::map<const Control*, float> widths; // or heights, in units
        for (const Graphic* graphic : FindComponents<Graphic>())
        {
            const Control* control = graphic->Owner().GetInParents<Control>();
            if (!control || !graphic->catchesPointer) continue;
            const Vector2 size = graphic->Owner().GetInParents<Box>()->Size();
            // A control may catch taps with several graphics. The smaller side of each counts, and
            // the largest of these is kept: 300 by 60 and 90 by 100 give 60 and 90, so the control
            // has 90 and passes.
            float& width = widths[control];
            width = std::max(width, std::min(size.x, size.y));
        }
        for (const auto& [control, width] : widths)
            if (!control->Owner().name.starts_with("Key")) // beside the steering wheel, for no finger
                EXPECT_GE(width, 84) << scene << control->Owner().Path();
    }
}

// The names, such as 360x640, have to differ and hold just letters, digits or underscores, or the
// test framework refuses them.
INSTANTIATE_TEST_SUITE_P(Of, SmallWindows, testing::Values(Window{360, 640}, Window{480, 300}, Window{640, 360}),
                         [](const auto& test) { return fmt::format("{}x{}", test.param.width, test.param.height); });
