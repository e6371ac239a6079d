// What only older scenes name, and no screen of its own shows.

#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/ui/interface.h"
#include "support/engine_test.h"

TEST_F(EngineTest, OlderPartsStillDoWhatTheirScenesExpect)
{
    log::Capture log;
    scenes::Load("OlderGallery");
    Seconds(0.5f);
    EXPECT_TRUE(ui::Press("/Interface/Helpers/Done/Do"));
    Frames(2);
    EXPECT_TRUE(FindObject("/Interface/Helpers/Done/Tick")->IsActive());
    EXPECT_TRUE(ui::Press("/Interface/Look"));
    Frames(2);
    EXPECT_TRUE(ui::Press("/Interface/Drive/Gears"));
    Frames(2);
    EXPECT_FALSE(FindObject("/Interface/Drive/Stars/1")->IsActive()) << "no level was won";

    // The car goes round, below a roof that hides it.
    const auto* roof = FindObject("/Roof/Plate")->Get<MeshRenderer>();
    const Object &car = *FindObject("/Car"), &walker = *FindObject("/Walker");
    const Vector3 start = walker.Position();
    Vector3 least = car.Position(), most = least;
    int hidden = 0, shown = 0, seesFar = 0;
    for (int i = 0; i < 400; ++i)
    {
        Seconds(0.1f);
        least = glm::min(least, car.Position());
        most = glm::max(most, car.Position());
        ++(roof->IsEnabled() ? shown : hidden);
        seesFar += Camera::Main()->layerDistances.empty(); // from the hill
    }
    EXPECT_GT(most.x - least.x, 50);
    EXPECT_GT(most.z - least.z, 50);
    EXPECT_GT(hidden, 5);
    EXPECT_GT(shown, hidden);
    EXPECT_GT(seesFar, 5);
    EXPECT_LT(seesFar, 200);
    EXPECT_GT(glm::distance(walker.Position(), start), 3);
    ASSERT_TRUE(ui::Press("/Interface/Drive/TimeUp"));
    Seconds(0.5f);
    EXPECT_TRUE(ui::IsShown(*FindObject("/TimeUp/Dialog/Content")));
    for (const log::Capture::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
}
