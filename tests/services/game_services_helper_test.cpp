#include "services/game_services_helper.h"

#include "support/engine_test.h"
#include "support/scripted_services.h"

class GameServicesHelperTest : public EngineTest
{
protected:
    ScriptedServices services;
};

TEST_F(GameServicesHelperTest, AnAchievementIsReportedUntilItIsConfirmed)
{
    auto unlock = [this] {
        GameServicesHelper::UnlockAchievements("novice");
        Frames(2);
        return services.gameServices.reported.size();
    };
    EXPECT_EQ(unlock(), 0) << "nobody has signed in";
    services.gameServices.signedIn = true;
    services.gameServices.confirms = false;
    EXPECT_EQ(unlock(), 1);
    services.gameServices.confirms = true;
    EXPECT_EQ(unlock(), 2);
    EXPECT_EQ(unlock(), 2);
    Restart();
    EXPECT_EQ(unlock(), 2);
}

TEST_F(GameServicesHelperTest, TheListOpensWhenThePlayerHasSignedIn)
{
    GameServicesHelper::showAchievements();
    GameServicesHelper::shouldShowAchievement = true;
    GameServicesHelper::authenticate();
    EXPECT_TRUE(services.gameServices.opened.empty());
    Frames(2);
    EXPECT_EQ(services.gameServices.opened, std::vector<std::string>{"achievements"});
}
