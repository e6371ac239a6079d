// What older scenes ask of the services.

#include "older/services/older_calls.h"

#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/storage/preferences.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface.h"
#include "older/services/tracking_view.h"
#include "platform/consent.h"
#include "races/race_displays.h"
#include "services/firebase_initialize.h"
#include "services/game_services_helper.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"
#include "ui/popups/download_popups.h"
#include "ui/popups/first_welcome.h"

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

TEST_F(OlderServicesTest, AQuestionBeforeLeavingARaceIsCountedWithItsAnswer)
{
    const auto& question = CreateObject("Question").Add<RaceExitEvents>();
    Frames(1);
    EXPECT_EQ(services.analytics.Last("display_exit_race_popup").Text("action"), "shown");
    question.NoButton();
    EXPECT_EQ(services.analytics.Last("display_exit_race_popup").Text("button_name"), "no");
    question.YesButton();
    EXPECT_EQ(services.analytics.Last("display_exit_race_popup").Text("button_name"), "yes");
}

TEST_F(OlderServicesTest, OldDevicesHaveNames)
{
    for (const auto& [model, name] : {std::pair("iPad2,4", "ipad 2"),
                                      {"iPad2,5", "ipad mini"},
                                      {"iPhone8,4", "iphone se"},
                                      {"iPhone9,1", "unknown"},
                                      {"", "unknown"}})
        EXPECT_EQ(GetSimplifiedDeviceName(model), name) << model;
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

TEST_F(OlderServicesTest, TheViewWearsItsSkinAndKnowsWhatTheDeviceForbids)
{
    struct Forbids : platform::ConsentService
    {
        platform::TrackingPermission Tracking() const override { return platform::TrackingPermission::Denied; }
        void AskForTracking(std::function<void(platform::TrackingPermission)>) override {}
    };
    const platform::Instead<platform::ConsentService, Forbids> consent;
    Sprite border, allow, deny;
    Typeface* font = resources::Load<Typeface>("UI/Fonts/Body");
    ATTSkin skin;
    skin.Border = &border;
    skin.ButtonEnableATT = &allow;
    skin.ButtonDisableATT = &deny;
    skin.FontStyle = font;

    auto& view = CreateObject("View").Add<AppTrackginTransperencyView>();
    view.Skin = &skin;
    view.AllTexts = {CreateObject("Words").Add<Text>()};
    view.imgBorder = CreateObject("Border").Add<engine::Image>();
    view.imgLogo = CreateObject("Logo").Add<engine::Image>();
    Sprite own;
    view.imgLogo->sprite = &own;
    for (auto* buttons : {&view.btnEnableAtt, &view.btnDisableAtt})
    {
        Object& button = CreateObject("Button");
        button.Add<engine::Image>();
        buttons->push_back(button.Add<Button>());
    }
    view.ApplySkin();
    EXPECT_EQ(view.imgBorder->sprite, &border);
    EXPECT_EQ(view.imgLogo->sprite, &own) << "the skin has none";
    EXPECT_EQ(view.btnEnableAtt[0]->Get<engine::Image>()->sprite, &allow);
    EXPECT_EQ(view.btnDisableAtt[0]->Get<engine::Image>()->sprite, &deny);
    EXPECT_EQ(view.AllTexts[0]->font, font);

    EXPECT_TRUE(AppTrackingTransperencyController::IsDenied());
    EXPECT_TRUE(CreateObject("Primer").Add<AppTrackingTransparencyApplication>().CanShow());
    EXPECT_EQ(services.analytics.Last("get_device_settings_att").Text("status"), "denied");
}

TEST_F(OlderServicesTest, ANewPlayerGoesOnFromTheWelcomeByTheDownloadsButton)
{
    scenes::Load("ScratchCard"); // which has the services
    Frames(3);
    ScoreManager::SetCoinBalance(500);
    ASSERT_TRUE(FTUEDownloadUIHandler::ShowFTUE());
    Object& popup = Instantiate(*resources::Load<Object>("Dialog/DownloadWallPopup"));
    Frames(2);
    popup.GetInChildren<ShowDownloadWallPopup>(true)->LetsPlayButton();
    EXPECT_EQ(services.analytics.Last("display_welcome_bonus").Text("button_name"), "letsplay");
}

TEST_F(OlderServicesTest, TheFirstDownloadLiesAboveAllElse)
{
    scenes::Load("ScratchCard"); // which has the services
    Frames(3);
    const auto popup = [](const char* name) {
        return Instantiate(*resources::Load<Object>(std::string("Dialog/") + name)).GetInChildren<Canvas>(true);
    };
    const Canvas& size = *popup("FetchDownloadSizePopup");
    auto& order = CreateObject("Order").Add<CanvasGroupHandler>();
    KRVGameConstants::isNewUser = false;
    const int usual = size.order;
    order.SetAlpha();
    EXPECT_EQ(size.order, usual);
    KRVGameConstants::isNewUser = true;
    order.SetAlpha();
    EXPECT_EQ(size.order, 112);
    const Canvas& wall = *popup("DownloadWallPopup");
    order.SetAlpha();
    EXPECT_EQ(size.order, 0);
    EXPECT_EQ(wall.order, 112);
    EXPECT_EQ(services.analytics.Last("display_assets_download_wall").Text("source"), "game_intro_screen");
}
