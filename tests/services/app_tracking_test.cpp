#include "services/app_tracking.h"

#include "services/firebase_initialize.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"

class AppTrackingTest : public EngineTest
{
protected:
    AppTrackingTest() { KRVFirebaseInitialize::FirebaseDependenciesChecked = true; }

    // Whether the player is asked, and then answers so.
    bool Asks(int answer)
    {
        primer->InitATT();
        auto* dialog = primer->Get<DialogInstance>();
        const bool asked = dialog->IsShown;
        dialog->DoneCustom(answer);
        return asked;
    }

    ScriptedServices services;
    Ref<AppTrackingTransparencyApplication> primer =
        Instantiate(*resources::Load<Object>("Dialog/TrackingPrimer")).Get<AppTrackingTransparencyApplication>();
};

TEST_F(AppTrackingTest, AsksThreeTimesAtTheMostAndOnlyWhereTheDeviceDoes)
{
    constexpr int Deny = 0;
    EXPECT_FALSE(Asks(Deny));
    AppTrackingTransparencyApplication::IsValidVersion = true;
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(Asks(Deny));
    EXPECT_FALSE(Asks(Deny));
    EXPECT_EQ(services.analytics.Last("display_att_popup_custom").Text("button_name"), "deny");
}

TEST_F(AppTrackingTest, WhoHasAllowedItIsNotAskedAgain)
{
    constexpr int Allow = 1;
    AppTrackingTransparencyApplication::IsValidVersion = true;
    EXPECT_TRUE(Asks(Allow));
    EXPECT_FALSE(Asks(Allow));
}
