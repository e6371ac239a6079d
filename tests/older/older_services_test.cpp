// What older scenes ask of the services.

#include "older/services/older_calls.h"

#include "engine/ui/interface.h"
#include "older/services/tracking_view.h"
#include "services/firebase_initialize.h"
#include "services/game_services_helper.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"

class OlderServicesTest : public EngineTest
{
protected:
    OlderServicesTest() { KRVFirebaseInitialize::FirebaseDependenciesChecked = true; }

    ScriptedServices services;
};

TEST_F(OlderServicesTest, SigningInTellsWhatKeepsThePlayerFromIt)
{
    net::SetOnline(false);
    GameServicesHelper::SignIn(true);
    Frames(2);
    net::SetOnline(true);
    services.dialogs.Press("Retry");
    Frames(5);
    EXPECT_EQ(services.gameServices.opened, std::vector<std::string>{"achievements"});

    GameServicesHelper::authenticationFailedEvent("Canceled");
    EXPECT_EQ(preferences::GetInt("StopAutoSignIn"), 1);
    GameServicesHelper::authenticationFailedEvent("SERVICE_VERSION_UPDATE_REQUIRED (2)");
    Frames(2);
    services.dialogs.Press("Update Now");
}

TEST_F(OlderServicesTest, RewardedVideosAreToldInTens)
{
    for (int video = 1; video <= 130; ++video) KRVFirebaseEventsManager::RvRetention(video);
    std::vector<std::string> told;
    for (const auto& event : services.analytics.events)
        if (event.name.starts_with("rv_")) told.push_back(event.name);
    EXPECT_EQ(told, (std::vector<std::string>{"rv_5", "rv_10", "rv_20", "rv_30", "rv_40", "rv_50", "rv_60", "rv_70",
                                              "rv_80", "rv_90", "rv_100"}));
}

TEST_F(OlderServicesTest, TheTrackingQuestionMayHaveAViewOfItsOwn)
{
    AppTrackingTransparencyApplication::IsValidVersion = true;
    auto& primer = CreateObject("Primer").Add<AppTrackingTransparencyApplication>();
    auto& view = CreateObject("View").Add<AppTrackginTransperencyView>();
    view.Owner().SetActive(false);
    auto& controller = CreateObject("Controller").Add<AppTrackingTransperencyController>();
    controller.ATTView = view;
    controller.InitAppTracking();
    EXPECT_TRUE(view.Owner().IsActive());
    view.OnAccept();
    EXPECT_FALSE(view.Owner().IsActive());
    EXPECT_EQ(services.analytics.Last("display_att_popup_custom").Text("button_name"), "allow");
    EXPECT_TRUE(primer.IsCompleted());
}
