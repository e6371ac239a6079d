#include "platform/game_services.h"

#include "core/state/progress.h"
#include "platform/settings.h"
#include "support/engine_test.h"

using platform::GameServices;

class GameServicesTest : public EngineTest
{
protected:
    std::vector<bool> answers;
    std::function<void(bool)> note = [this](bool answer) { answers.push_back(answer); };
};

TEST_F(GameServicesTest, PlayersReadAboutEveryAchievement)
{
    using namespace KRVGameConstants;
    for (std::string_view id : {ACH_Novice, ACH_Skilled, ACH_Seasoned, ACH_Proficient, ACH_Advanced, ACH_Expert,
                                ACH_Extreme, ACH_Experience_gained, ACH_Blueprint_collector})
        EXPECT_TRUE(platform::Settings().achievements.contains(std::string(id))) << id;
    EXPECT_EQ(platform::Settings().achievements.size(), 9u);
}

TEST_F(GameServicesTest, AchievementsNeedASignedInPlayerWhoStaysSo)
{
    GameServices().UnlockAchievement("first", note);
    GameServices().SignIn(note);
    EXPECT_FALSE(GameServices().IsSignedIn());
    EXPECT_TRUE(answers.empty());
    Frames(1);
    Restart();
    EXPECT_TRUE(GameServices().IsSignedIn());
    GameServices().UnlockAchievement("first", note);
    Frames(1);
    EXPECT_EQ(answers, (std::vector<bool>{false, true, true}));
}
