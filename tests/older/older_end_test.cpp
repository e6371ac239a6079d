// A lesson that an older screen begins ends in a screen of that one's choice. No other does.

#include "core/state/progress.h"
#include "levels/level_data_manager.h"
#include "play/level/game_play_manager.h"
#include "support/started_level.h"

class OlderEndTest : public StartedLevel
{
protected:
    std::string EndOf(const std::function<void()>& begin)
    {
        begin();
        const auto isThere = [](const char* object) { return FindObject(object) && ui::ObstacleTo(object).empty(); };
        EXPECT_TRUE(WaitUntil([&] { return isThere("/Intro/Panel/Start"); }));
        EXPECT_TRUE(ui::Press("/Intro/Panel/Start"));
        EXPECT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
        GamePlayManager::Instance()->WinTheGame();
        WaitUntil([] { return !GamePlayManager::Instance(); });
        return scenes::Active()->name;
    }
};

TEST_F(OlderEndTest, IsForgottenByEveryOtherStart)
{
    scenes::Load("ChapterSelect");
    Seconds(0.3f);
    EXPECT_EQ(EndOf([] {
                  levels::Load(1, ChapterMode::Career);
                  levels::ownEnd = "ChapterSelect";
              }),
              "ChapterSelect");
    for (const auto& begin : {std::function([] { levels::Load(1, ChapterMode::Career); }),
                              std::function([] { levels::Restart(); }), std::function([] { levels::LoadNext(); })})
    {
        levels::ownEnd = "ChapterSelect";
        EXPECT_EQ(EndOf(begin), "InterimScreen");
    }
}
