#include "core/boot/boot_signals.h"
#include "core/boot/loading_circle.h"
#include "support/engine_test.h"

class LoadingCircleTest : public AssetTest
{
protected:
    LoadingCircleTest()
    {
        time::SetManual(true); // frames wait for the workers
        WriteScene("MainScene", R"({"name": "Bar", "components": [{"type": "Box"}, {"type": "Image"}, {"type": "Text"},
            {"type": "LoadingCircle", "LoadingBarFill": ".", "loadingPercentage": "."}]})");
        WriteScene("Intro", R"({"name": "Title"})");
        LoadScene("MainScene");
    }
};

TEST_F(LoadingCircleTest, TheTitleComesAsSoonAsTheValuesFromOutsideAreThere)
{
    Seconds(1);
    EXPECT_FALSE(scenes::IsLoaded("Intro"));
    boot::remoteValuesFetched("");
    Frames(3);
    EXPECT_TRUE(scenes::IsLoaded("Intro"));
    EXPECT_FALSE(LoadingCircle::Instance()); // it stays with the title screen no longer than a frame
}

TEST_F(LoadingCircleTest, NoServiceHoldsTheGameUp)
{
    Seconds(7.9f);
    EXPECT_FALSE(scenes::IsLoaded("Intro"));
    Seconds(0.2f);
    EXPECT_TRUE(scenes::IsLoaded("Intro"));
}
