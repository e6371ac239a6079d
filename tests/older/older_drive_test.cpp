// The drive of the older game: its pause, and what it offers after an accident.

#include "core/state/game_constants.h"
#include "core/state/settings.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/ui/interface.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "framework/actions/game_condition.h"
#include "older/levels/pause.h"
#include "support/running_level.h"
#include "vehicle/driving/vehicle_control.h"

#include <nlohmann/json.hpp>

TEST_F(EngineTest, TheOlderPauseHoldsTheDriveAndAsksBeforeOneLeavesIt)
{
    log::Capture log;
    const auto press = [this](const char* button) {
        EXPECT_TRUE(ui::Press(button)) << button << ": " << ui::ObstacleTo(button);
        Seconds(0.3f);
    };
    scenes::Load("GamePlay");
    Seconds(1);
    press("/GamePlay/Pause");
    press("/GamePlay/Paused/Window/More");
    Seconds(1);
    EXPECT_EQ(time::Scale(), 0);
    EXPECT_TRUE(Pause::inPause);
    FindObject("/Pause/Panel/Sensitivity/Slider")->Get<Slider>()->SetValue(8);
    EXPECT_EQ(KRVGameConstants::tiltSensitivity(), 8);
    for (const auto& [asks, question, no] : {std::tuple("Levels", "Quit", "/Pause/Quit/Window/Buttons/Later"),
                                             {"Again", "Again", "/Pause/Again/Window/Buttons/Later"},
                                             {"Garage", "Garage", "/Pause/Garage/Window/Buttons/Later"}})
    {
        press(fmt::format("/Pause/Panel/{}", asks).c_str());
        EXPECT_TRUE(FindObject(fmt::format("/Pause/{}", question))->IsActive());
        press(no);
        EXPECT_TRUE(FindObject("/Pause/Panel")->IsActive());
    }
    press("/Pause/Panel/Resume");
    EXPECT_FALSE(scenes::IsLoaded("Pause"));
    EXPECT_EQ(time::Scale(), 1);

    LevelController::Instance()->myCar->Owner().SetPosition({2, 0.2f, 84});
    LevelController::Instance()->myCar->myRigidbody->SetVelocity({0, 0, 6});
    Seconds(3);
    EXPECT_EQ(scenes::Active()->name, "GameOver");
    for (const log::Capture::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
}

TEST_F(EngineTest, TheOlderReviveCountsDownWhileItWaits)
{
    scenes::Load("Revive");
    Seconds(1);
    const auto shown = [] { return FindObject("/Revive/Dialog/Middle/Ring/Seconds")->Get<Text>()->text; };
    EXPECT_TRUE(ui::IsShown(*FindObject("/Revive/Dialog/Middle/Title")));
    EXPECT_TRUE(ui::Shows(GlobalLocalisation::GetTextOrKey("Revive.Title")));
    const int first = std::stoi(shown());
    EXPECT_GT(first, 7);
    Seconds(2);
    EXPECT_EQ(std::stoi(shown()), first - 2);
    Seconds(10);
    EXPECT_EQ(shown(), "0");
    EXPECT_TRUE(ui::Press("GiveUp"));
    Seconds(1);
    EXPECT_EQ(scenes::Active()->name, "LevelEnd");
}

TEST_F(EngineTest, OlderScenesChooseByWhatWasNotedOfTheDrive)
{
    using namespace framework;
    const auto isMet = [](const char* condition) {
        std::vector<GameConditionReference> list;
        FieldReader reader("test");
        reader.Read(Json::parse(fmt::format(R"([{{"type": "GameConditionDrive", "Note": {}}}])", condition)), list);
        return GameConditionHelper::AllConditionsMet(list);
    };
    EXPECT_FALSE(isMet(R"("gotHitwithAi")")) << "nothing is driven";
    CreateObject("Level").Add<RunningLevel>().gotHitwithAi = true;
    GameConstants::citydamage = 3;
    GameData::reasonToLose = "Time Up";
    EXPECT_TRUE(isMet(R"("gotHitwithAi")"));
    EXPECT_TRUE(isMet(R"("reasonToLose")"));
    EXPECT_FALSE(isMet(R"("levelEnd")"));
    EXPECT_TRUE(isMet(R"("citydamage", "Comparison": "GreaterThan", "Value": 2)"));
    EXPECT_FALSE(isMet(R"("citydamage", "Comparison": "LessThan", "Value": 3)"));
}
