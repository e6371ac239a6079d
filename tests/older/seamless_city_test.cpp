// A town in parts, which come and go with the car.

#include "core/state/progress.h"
#include "engine/core/scene.h"
#include "support/engine_test.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{

class SeamlessCityTest : public EngineTest
{
protected:
    // Along its lane, at the pace of a country road.
    void Drive(float from, float to)
    {
        const float way = to > from ? 1.0f : -1.0f;
        VehicleControl& car = *LevelController::Instance()->myCar;
        car.Owner().SetPosition({2 * way, 0.1f, from});
        car.Owner().SetAngles({0, way > 0 ? 0 : 180, 0});
        for (float& z = place; (z = car.Owner().Position().z) * way < to * way; Frames(1))
        {
            car.myRigidbody->SetVelocity({0, 0, 18 * way});
            wasCovered |= scenes::IsLoaded("Loader");
        }
    }
    // Of the parts, those that are there.
    static std::string Parts()
    {
        std::string there;
        for (const char* part : {"HS_TunnelPart", "cityday", "roadsigns", "Village"})
            if (scenes::IsLoaded(part)) there += std::string(part) + " ";
        return there;
    }

    float place = 0; // metres along the street
    bool wasCovered = false;
};

}

TEST_F(SeamlessCityTest, EachPartIsThereWhenTheDriverComes)
{
    log::Capture log;
    KRVGameConstants::chapterMode = ChapterMode::FreeDrive;
    scenes::Load("SeamlessCity");
    Seconds(1);
    EXPECT_EQ(Parts(), "HS_TunnelPart ");
    Drive(0, 70);
    EXPECT_EQ(Parts(), "HS_TunnelPart cityday roadsigns ");
    EXPECT_FALSE(FindObject("/RoadSigns/LessonsSign")->IsActive()) << "nobody learns in a free drive";
    Drive(70, 185);
    EXPECT_FALSE(wasCovered);
    Drive(185, 285);
    EXPECT_TRUE(wasCovered);
    EXPECT_EQ(Parts(), "Village ");
    Drive(285, 160);
    EXPECT_EQ(Parts(), "HS_TunnelPart cityday roadsigns ");
    EXPECT_FALSE(scenes::IsLoaded("Loader"));
    Drive(160, -10);
    EXPECT_EQ(Parts(), "HS_TunnelPart ");

    KRVGameConstants::chapterMode = ChapterMode::Career;
    Drive(0, 70);
    EXPECT_TRUE(FindObject("/RoadSigns/LessonsSign")->IsActive());
    for (const log::Capture::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
}
