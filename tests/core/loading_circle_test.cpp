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
    static float Target() { return LoadingCircle::Instance()->loadedTo(); }
};

TEST_F(LoadingCircleTest, GetsFullWithoutAnyService)
{
    const Ref<Text> label = LoadingCircle::Instance()->loadingPercentage;
    EXPECT_EQ(label->text, "0%");
    Seconds(3.9f);
    EXPECT_FLOAT_EQ(Target(), 0.65f);
    Seconds(0.2f);
    EXPECT_FLOAT_EQ(Target(), 0.9f);
    Seconds(4);
    EXPECT_FLOAT_EQ(Target(), 1);
    EXPECT_FALSE(scenes::IsLoaded("Intro"));
    for (int i = 0; i < 1000 && label && label->text != "100%"; ++i) Frames(1);
    ASSERT_TRUE(label);
    Frames(2);
    EXPECT_TRUE(scenes::IsLoaded("Intro"));
    EXPECT_FALSE(LoadingCircle::Instance()); // it stays with the title screen no longer than a frame
}

TEST_F(LoadingCircleTest, EachReportOfAServiceCounts)
{
    boot::remoteValuesFetched("");
    EXPECT_FLOAT_EQ(Target(), 0.9f);
    boot::remoteValuesFetched("");
    EXPECT_FLOAT_EQ(Target(), 1);
    boot::analyticsReady();
    EXPECT_FLOAT_EQ(Target(), 1);
}
