#include "services/ad_helper.h"

#include "core/open_screens.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/settings.h"
#include "engine/audio/audio.h"
#include "engine/ui/canvas.h"
#include "services/firebase_helper.h"
#include "services/firebase_initialize.h"
#include "services/gdpr_popup.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"
#include "ui/popups/popup_manager.h"
#include "ui/popups/video_search_popup.h"

using namespace KRVGameConstants;

// The player has agreed, and the adverts have started.
class AdHelperTest : public EngineTest
{
protected:
    using Answers = std::vector<std::string>;

    AdHelperTest()
    {
        KRVGDPRPopupShown = true;
        Object& boot = CreateObject("Services");
        KRVFirebaseInitialize::FirebaseDependenciesChecked = true;
        boot.Add<KRVAdHelper>();
        KRVAdHelper::Instance()->GDPRPopupFlow();
        Seconds(1);
    }

    // Notes what the screen hears.
    void Ask(const std::string& placement)
    {
        auto note = [this](const char* answer) { return [this, answer] { answers.push_back(answer); }; };
        KRVAdHelper::AskForRewardedVideo(KRVAdHelper::Instance().Get(), {.placement = placement,
                                                                         .rewarded = note("rewarded"),
                                                                         .rewardedAndClosed = note("seen"),
                                                                         .closed = note("skipped"),
                                                                         .noAds = note("no ads"),
                                                                         .noInternet = note("offline")});
        Frames(2);
    }
    Answers Heard() { return std::exchange(answers, {}); }

    ScriptedServices services;
    Answers answers;
};

TEST_F(AdHelperTest, OneAnswerComesOfEachVideo)
{
    Ask("revive");
    EXPECT_EQ(services.ads.onScreen->placement, "revive");
    EXPECT_EQ(mixer::Level("MasterVolume"), -80);
    services.ads.WatchVideo();
    EXPECT_EQ(Heard(), (Answers{"rewarded", "seen"}));
    EXPECT_EQ(mixer::Level("MasterVolume"), MasterVolume.Get());

    Seconds(1);
    Ask("revive");
    services.ads.CloseVideo();
    EXPECT_EQ(Heard(), Answers{"skipped"});

    Seconds(1);
    services.ads.canShow = false;
    Ask("revive");
    EXPECT_EQ(Heard(), Answers{"no ads"});
    services.ads.canShow = true;

    net::SetOnline(false);
    Ask("revive");
    EXPECT_EQ(Heard(), Answers{"offline"});
    net::SetOnline(true);

    // Nobody is left from all these.
    Seconds(1);
    KRVAdHelper::ShowRewardedVideo("crate");
    Frames(2);
    services.ads.WatchVideo();
    EXPECT_EQ(Heard(), Answers{});
}

TEST_F(AdHelperTest, ARewardThatIsReportedTwiceIsPaidOnce)
{
    const int watched = TotalRewardedAdsWatched;
    Ask("crate");
    auto& video = services.ads.Rewarded();
    video.rewarded("crate");
    video.rewarded("crate");
    services.ads.CloseVideo();
    video.rewarded("crate");
    EXPECT_EQ(Heard(), (Answers{"rewarded", "seen"}));
    EXPECT_EQ(TotalRewardedAdsWatched, watched + 1);
}

TEST_F(AdHelperTest, ARewardMayAskForTheNextVideo)
{
    int paid = 0;
    Object& screen = CreateObject("Screen");
    auto& owner = screen.Add<PopupCanvas>();
    KRVAdHelper::AskForRewardedVideo(&owner, {.placement = "one", .rewardedAndClosed = [&] {
                                                  ++paid;
                                                  KRVAdHelper::OnRewardedVideoWatched.Add(&owner, [&] { ++paid; });
                                              }});
    Frames(2);
    services.ads.WatchVideo();
    EXPECT_EQ(paid, 1);
    Seconds(1);
    KRVAdHelper::ShowRewardedVideo("two");
    Frames(2);
    services.ads.WatchVideo();
    EXPECT_EQ(paid, 2);

    // A screen that has gone hears nothing.
    Seconds(1);
    KRVAdHelper::AskForRewardedVideo(&owner, {.placement = "three", .rewarded = [&] { ++paid; }});
    Frames(2);
    Destroy(&screen);
    Frames(1);
    services.ads.WatchVideo();
    EXPECT_EQ(paid, 2);
}

TEST_F(AdHelperTest, PagesComeOnlyNowAndThen)
{
    // Only as the player leaves: a drive that leads to its result, and what opens over that, is no way on.
    auto isShown = [&] {
        services.ads.onScreen = nullptr;
        KRVAdHelper::Instance()->CheckForInterstitial();
        Frames(3);
        scenes::Add("Peds");
        Frames(3);
        scenes::Load("GameOver");
        Frames(3);
        EXPECT_FALSE(services.ads.onScreen);
        scenes::Load("MiniMapScene");
        Frames(3);
        return services.ads.onScreen != nullptr;
    };
    isDynamicInterstitialTimer = 0;
    EXPECT_FALSE(isShown()) << "the game has only begun";
    Seconds(60);
    EXPECT_TRUE(isShown());
    services.ads.CloseVideo();
    Seconds(59);
    EXPECT_FALSE(isShown());
    Seconds(2);
    isInterstitialOn = 0;
    EXPECT_FALSE(isShown());
    isInterstitialOn = 1;
    EXPECT_TRUE(isShown());
}

TEST_F(AdHelperTest, AnOkOnTheRoadAsksAgainForABannerThatHasNotCome)
{
    int banners = 0;
    services.ads.Banner().loaded.Add(nullptr, [&] { ++banners; });
    services.ads.Banner().loadFailed("none yet");
    const auto afterOk = [&] {
        DialogInstance::ClosedWithOk();
        Seconds(1);
        return banners;
    };
    chapterMode = ChapterMode::FreeDrive;
    EXPECT_EQ(afterOk(), 0) << "in a menu";
    OpenScreens::Add(GameScreen::Level, *KRVAdHelper::Instance());
    EXPECT_EQ(afterOk(), 1);
    EXPECT_EQ(afterOk(), 1);
}

TEST_F(AdHelperTest, AdvertsStartOnlyForWhoHasAgreed)
{
    EXPECT_EQ(services.ads.appKey, services.settings.ads.appKey);
    EXPECT_EQ(services.analytics.user["advertising_id"], services.device.advertisingId);
    services.ads.appKey = services.analytics.user["advertising_id"] = "";
    Restart();
    KRVGDPRPopupShown = false;
    CreateObject("Services").Add<KRVAdHelper>();
    KRVAdHelper::Instance()->InitialiseSDKs();
    Seconds(1);
    EXPECT_EQ(services.ads.appKey, "");
    EXPECT_EQ(services.analytics.user["advertising_id"], "");
}

TEST_F(AdHelperTest, WhatAdvertsEarnIsToldInSteps)
{
    platform::Ads().shown({.unit = "unit", .placement = "place", .revenue = 0.25});
    EXPECT_EQ(services.analytics.user["ad_ltv"], "25");
    platform::Ads().shown({.revenue = 0});
    platform::Ads().shown({});
    platform::Ads().shown({.revenue = 0.01});
    KRVFirebaseHelper::LogFireBaseEvent("end", "of", "test");
    for (int cents : {1, 2, 3, 4, 5, 10, 20}) EXPECT_EQ(services.analytics.Count(fmt::format("ad_ltv_{}", cents)), 1);
    EXPECT_EQ(services.analytics.Count("ad_ltv_30"), 0);
    EXPECT_EQ(services.analytics.Count("ad_value"), 2);
}

// ---- The popup that looks for a video, also where no other popup has a place

class VideoSearchTest : public AdHelperTest
{
protected:
    VideoSearchTest()
    {
        CreateObject("Popups").Add<PopupManager>();
        services.ads.hasAdverts = services.ads.canShow = false;
        Ask("video"); // uses up what is there already
        Ask("page");
        services.ads.canShow = true;
        Heard();
    }
    VideoSearchPopup* Popup() { return FindComponent<VideoSearchPopup>(); }
};

TEST_F(VideoSearchTest, PlaysTheVideoThatComesLate)
{
    services.ads.onScreen = nullptr;
    Ask("revive");
    ASSERT_TRUE(Popup());
    EXPECT_TRUE(Popup()->searchPanel->IsActive());
    services.ads.hasAdverts = true;
    Seconds(70); // the service looks again in longer and longer steps
    if (Popup() && Popup()->failedPanel->IsActive()) Popup()->Retry();
    Frames(5);
    EXPECT_FALSE(Popup());
    ASSERT_TRUE(services.ads.onScreen);
    EXPECT_EQ(services.ads.onScreen->placement, "revive");
    services.ads.WatchVideo();
    EXPECT_EQ(Heard(), (Answers{"rewarded", "seen"}));
}

TEST_F(VideoSearchTest, GivesUpAfterAWhileAndAnswersWhenItIsClosed)
{
    Ask("revive");
    Seconds(14.5f);
    EXPECT_TRUE(Popup()->searchPanel->IsActive());
    Seconds(1);
    EXPECT_TRUE(Popup()->failedPanel->IsActive());
    EXPECT_FALSE(Popup()->searchPanel->IsActive());
    EXPECT_EQ(Heard(), Answers{});
    Popup()->Close();
    Frames(2);
    EXPECT_EQ(Heard(), Answers{"no ads"});
    EXPECT_FALSE(Popup());
    EXPECT_EQ(services.analytics.Last("display_searching_ads_try_again").Text("button_name"), "later");
    Ask("revive");
    EXPECT_TRUE(Popup()) << "the next one searches anew";
}

// ---- The consent, without which there are no adverts

TEST_F(AdHelperTest, OnlyWhoAgreesGoesOnAndOnce)
{
    KRVGDPRPopupShown = false;
    log::Capture log; // the menu is not a part of this
    bool done = false;
    KRVAdHelper::Instance()->GDPRPopupFlow([&] { done = true; });
    const auto popup = ShowKRVGDPRPopup::Instance();
    ASSERT_TRUE(ShowKRVGDPRPopup::IsShown());
    popup->Get<DialogInstance>()->DoneCancel();
    EXPECT_FALSE(KRVGDPRPopupShown);

    popup->ShowPopUp();
    popup->PrivacyPolicy();
    EXPECT_TRUE(ShowKRVGDPRPopup::IsShown());
    popup->ClosePopUp();
    popup->ClosePopUp();
    EXPECT_TRUE(KRVGDPRPopupShown);
    EXPECT_FALSE(ShowKRVGDPRPopup::IsShown());
    EXPECT_FALSE(done) << "the popup leads on itself";
    KRVFirebaseHelper::LogFireBaseEvent("end", "of", "test");
    EXPECT_EQ(services.analytics.Count("privacy_popup_accept"), 1);
    EXPECT_EQ(services.analytics.Count("instructor"), 1);

    KRVAdHelper::Instance()->GDPRPopupFlow([&] { done = true; });
    EXPECT_TRUE(done);
}
