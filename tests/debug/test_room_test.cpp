// The room in which developers try out single parts, and the walk through the levels that begins there.

#include "debug/level_tests.h"
#include "engine/app/app.h"
#include "engine/input/input.h"
#include "engine/ui/slider.h"
#include "support/started_level.h"

TEST_F(EngineTest, TestRoomWorksByItsButtons)
{
    log::Capture log;
    scenes::Load("TestRoom");
    Seconds(2.5f);
    EXPECT_TRUE(ui::Shows("RPM : "));
    EXPECT_FALSE(ui::Shows("Shortcuts")) << "these are for developers";
    const std::pair<const char*, const char*> Pressed[]{{"Car/Arrive", "You are there"},
                                                        {"Picture/Softer", "Scale: 0.900x0.900"},
                                                        {"Picture/Sharper", "Scale: 1.000x1.000"},
                                                        {"Offer/More", "6100"},
                                                        {"Offer/Less", "6000"},
                                                        {"Offer/Win", "1"}};
    for (const auto& [button, shown] : Pressed)
    {
        EXPECT_TRUE(ui::Press(std::string("/Interface/Tests/") + button));
        Frames(5);
        EXPECT_TRUE(ui::Shows(shown)) << button;
    }
    EXPECT_TRUE(ui::Press("/Interface/Tests/Log/MayOffer"));
    Frames(5);
    EXPECT_TRUE(log.Contains("car select decisionTree : True"));

    const auto boost = [] { return FindObject("/Interface/Tests/Brakes/Boost")->Get<Slider>(); };
    boost()->SetValue(25);
    Frames(2);
    EXPECT_TRUE(ui::Shows("2.5"));
    EXPECT_TRUE(ui::Press("/Interface/Tests/Interim/Again"));
    Seconds(2.5f);
    EXPECT_EQ(boost()->Value(), 25) << "as all cars still have it";

    const Object& cone = *FindObject("/Cone");
    const Vector3 stood = cone.Position();
    input::SendKey("Up", true);
    Seconds(1);
    input::SendKey("Up", false);
    EXPECT_NEAR(glm::distance(stood, cone.Position()), 5, 0.5f);
    Seconds(2);
    EXPECT_EQ(FindObject("/ForFiveSeconds"), nullptr);
    for (const log::Capture::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
}

TEST_F(StartedLevel, ByKeysDevelopersStandAtOneGoalAfterTheOther)
{
    app::SetDevelopmentEditor(true);
    StartLevel("Level_2");
    const auto& keys = CreateObject("Keys").Add<CarLevelTest>();
    Frames(2);
    const log::Capture log;
    Press("0");
    EXPECT_NEAR(keys.playerOffset, 0, 0.1f) << "the car stands on the road";
    Press("L");
    EXPECT_TRUE(log.Contains("Collider is placed sufficiently high : </color>0"));
    Press("0");
    Press("1");
    EXPECT_TRUE(WaitUntil([&] { return log.Contains("checkpoint is okay! : </color>0"); }));
    EXPECT_EQ(keys.counter, 1);
}

TEST_F(EngineTest, WalkerWinsOneLevelAfterTheOther)
{
    app::SetDevelopmentEditor(true);
    log::Capture log;
    scenes::Load("TestRoom");
    Seconds(2);
    EXPECT_TRUE(ui::Press("/Interface/Tests/Shortcuts/Levels"));
    for (int second = 0; second < 90 && !log.Contains("LEVELNO, 3"); ++second) Seconds(1);
    for (const char* level : {"LEVELNO, 1", "LEVELNO, 2", "LEVELNO, 3"}) EXPECT_TRUE(log.Contains(level));
    EXPECT_TRUE(log.Contains("Collider is placed sufficiently high : </color>0"));
}
