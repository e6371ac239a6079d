// In the smallest windows, and in the longest language, every text of the interface can be read.

#include "engine/app/screen.h"
#include "engine/storage/preferences.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"
#include "support/engine_test.h"

namespace
{

struct Window
{
    int width, height;
};

class SmallWindows : public EngineTest, public testing::WithParamInterface<Window>
{
};

}

TEST_P(SmallWindows, ShowNoTextBelowTenPixels)
{
    screen::SetSize(GetParam().width, GetParam().height);
    preferences::SetText("Language", "German");
    for (const char* scene :
         {"Main_Menu_Day", "Campus_Menu", "Level_Select", "FreeDrive_Menu", "Challenge_Menu", "Store", "Rewards",
          "Garage", "InterimScreen", "GameOver", "RaceEnd", "RaceResults", "Level_1"})
    {
        scenes::Load(scene);
        Seconds(2);
        for (Text* text : FindComponents<Text>())
        {
            const Canvas* canvas = Canvas::Of(text->Owner());
            if (!canvas || canvas->where != Canvas::Where::Screen || text->text.empty() || !ui::IsShown(text->Owner()))
                continue;
            const float scale = text->Owner().Scale().x / canvas->Owner().Scale().x;
            EXPECT_GT(text->UsedSize() * scale * canvas->ScaleFactor(), 9.9f)
                << scene << text->Owner().Path() << text->text;
        }
    }
}
INSTANTIATE_TEST_SUITE_P(Of, SmallWindows, testing::Values(Window{360, 640}, Window{480, 300}, Window{640, 360}),
                         [](const auto& test) { return fmt::format("{}x{}", test.param.width, test.param.height); });
