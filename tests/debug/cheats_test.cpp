// Developers' shortcuts: there with --developer, and gone without.

#include "core/state/progress.h"
#include "core/state/settings.h"
#include "debug/cheats.h"
#include "economy/score_manager.h"
#include "engine/app/app.h"
#include "engine/core/log.h"
#include "engine/ui/interface.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "support/engine_test.h"
#include "vehicle/cameras/car_camera_system.h"
#include "vehicle/looks/cars.h"

using namespace KRVGameConstants;

class CheatsTest : public EngineTest
{
};

TEST_F(CheatsTest, NobodyElseHasThem)
{
    scenes::Load("Workbench");
    Frames(3);
    EXPECT_EQ(FindObject("/Bench"), nullptr);
}

TEST_F(CheatsTest, TheEleventhTapOpensEverythingOnce)
{
    app::SetDevelopmentEditor(true);
    scenes::Load("Workbench");
    Frames(3);
    auto& cheat = *FindObject("/Bench")->Get<CheatButton>();
    for (int tap = 1; tap <= 30; ++tap)
    {
        cheat.CheatMode();
        EXPECT_EQ(ScoreManager::GetCoinBalance(), tap > 10 ? 1000000 : 0) << tap;
    }
    EXPECT_TRUE(IsDifficultyUnlocked(CAMPUSDIFFICULTY::EXPERT));
    EXPECT_TRUE(CarDynamicData::Instance()->IsAllCarUnlocked());

    EXPECT_TRUE(ui::Press("/Bench/Cars/Next"));
    Frames(2);
    EXPECT_FALSE(ui::Shows("1 ts_suv_002"));

    for (int offer = 0; offer < 2; ++offer)
    {
        EXPECT_TRUE(ui::Press("/Bench/Cars/NextOffer"));
        Frames(3);
    }
    EXPECT_EQ(FindObject("/Car")->Children().back()->Get<Cars>()->carName, "ts_spt_008");
    EXPECT_EQ(FindObject("/Car")->Children().size(), 1u);

    EXPECT_TRUE(ui::Press("/Bench/Kinds/Rim"));
    Seconds(0.5f);
    EXPECT_TRUE(ui::Press("/Bench/Options/3"));
    Seconds(1);
    EXPECT_TRUE(ui::Shows("rim 3"));
    EXPECT_TRUE(CarCameraSystem::Instance()->WheelCam->IsEnabled());
}

TEST_F(CheatsTest, EveryCarThatIsDroppedStands)
{
    app::SetDevelopmentEditor(true);
    scenes::Load("Workbench");
    Frames(3);
    const log::Capture log;
    EXPECT_TRUE(ui::Press("/Bench/Cars/Drop"));
    const std::vector<std::string> cars = CarDynamicData::Ids();
    Seconds(3.1f * cars.size());
    for (const std::string& car : cars) EXPECT_TRUE(log.Contains("car is Okay! : </color> CARNAME, " + car));
}
