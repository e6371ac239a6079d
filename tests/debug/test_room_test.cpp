// The room in which developers try out single parts, and the walk through the levels that begins there.

#include "engine/app/app.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"
#include "support/engine_test.h"

TEST_F(EngineTest, TestRoomWorksByItsButtons)
{
    log::Capture log;
    scenes::Load("TestRoom");
    Seconds(2.5f);
    EXPECT_TRUE(ui::Shows("RPM : "));
    EXPECT_FALSE(ui::Shows("Shortcuts")) << "these are for developers";
    const std::pair<const char*, const char*> Pressed[]{{"Car/Arrive", "You are there"},
                                                        {"Picture/Softer", "Scale: 0.900x0.900"},
                                                        {"Offer/More", "6100"},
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
