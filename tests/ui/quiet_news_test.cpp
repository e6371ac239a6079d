#include "engine/core/scene.h"
#include "engine/ui/interface.h"
#include "support/new_game_test.h"
#include "support/texts.h"

using QuietNewsTest = NewGameTest;

TEST_F(QuietNewsTest, AchievementsWaitForTheMenuAndComeOneAfterTheOther)
{
    scenes::Load("GameOver");
    Seconds(1);
    for (int i = 0; i < 2; ++i) KeepAcrossScenes(Instantiate(*resources::Load<Object>("Platform/NewAchievement")));
    Seconds(6);
    EXPECT_FALSE(Says("Achievements.New")) << "over a result";
    scenes::Load("Main_Menu_Day");
    for (const bool isShown : {true, true, false})
    {
        Seconds(2);
        EXPECT_EQ(Says("Achievements.New"), isShown);
        Seconds(2.5f);
    }
}
