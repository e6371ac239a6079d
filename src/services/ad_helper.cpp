#include "services/ad_helper.h"

#include "core/open_screens.h"
#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/audio/audio.h"
#include "engine/core/log.h"
#include "engine/core/runtime.h"
#include "engine/core/scene_requests.h"
#include "engine/core/time.h"
#include "engine/net/http.h"
#include "framework/dialogs/pause_window.h"
#include "platform/device_info.h"
#include "platform/settings.h"
#include "services/firebase_events_manager.h"
#include "services/gdpr_popup.h"

SCENE_OPERATIONS(KRVAdHelper, InitialiseSDKs, CheckForInterstitial, ToggleBanner)

using namespace KRVGameConstants;
using namespace KRVFirebaseEventsManager;
using platform::Ads;

namespace
{
constexpr float PauseAfterInterstitial = 2; // seconds until the next is looked for

Stored<std::string> adid{"adid", ""};
Stored<float> TotalRevenue{"TotalRevenue", 0.0f}; // of this player, in cents
Stored<int> LtvEventCount{"LtvEventCount", -1};   // the last threshold that was told
constexpr std::array CohortEventValues{1, 2, 3, 4, 5, 10, 20, 30, 40, 50, 100, 200, 300, 400, 500}; // cents

void SetGameAudible(bool audible) { mixer::SetLevel("MasterVolume", audible ? MasterVolume.Get() : -80); }

bool IsFreeDriving() { return drive::IsFree() && OpenScreens::Has(GameScreen::Level); }

bool ShowsResult(std::string_view scene)
{
    constexpr std::string_view Results[] = {"Interim", "GameOver", "RaceEnd", "RaceResult"};
    return std::ranges::any_of(Results, [&](std::string_view name) { return scene.find(name) != scene.npos; });
}

// A click leads on. That a drive leads to its result, and the first page of a result to the next, doesn't count.
bool IsScreenLeft() { return !scenes::Next().empty() && !ShowsResult(scenes::Next()); }

void CountUp(Stored<int>& counter, const char* property)
{
    counter = counter + 1;
    KRVFirebaseHelper::UserProperty(property, std::to_string(counter));
}
}

// ---- The start

void KRVAdHelper::GameSetup()
{
    SingletonPersistant::GameSetup();
    ClearRewardedVideoSubscribers();
    currentRewardedAdPlacement.clear();
    isBannerAdCreated = isRewardedInterstitial = false;
    isInterstitialLoaded = isInterstitialRequested = false;

    advertising_ID = platform::Device().advertisingId;
    adid = advertising_ID;

    auto& page = Ads().Interstitial();
    page.ready.Add(this, &KRVAdHelper::InterstitialLoaded);
    page.loadFailed.Add(this, [this](const std::string&) {
        isInterstitialLoaded = isInterstitialRequested = false;
        CheckAgain(0);
    });
    page.opened.Add(this, &KRVAdHelper::InterstitialOpened);
    page.closed.Add(this, &KRVAdHelper::InterstitialClosed);
    page.showFailed.Add(this, &KRVAdHelper::InterstitialFailed);

    auto& video = Ads().Rewarded();
    video.opened.Add(this, &KRVAdHelper::VideoOpened);
    video.rewarded.Add(this, &KRVAdHelper::VideoRewarded);
    video.closed.Add(this, &KRVAdHelper::VideoClosed);
    video.showFailed.Add(this, [](const std::string&) { AdsNotAvailable(); });

    // A free drive goes on after its dialogs, and has a page ready for the next stop, and a banner if none had come.
    DialogInstance::ClosedWithOk.Add(this, [] {
        if (!IsFreeDriving() || !net::IsOnline()) return;
        if (!IsInterstitialReady()) LoadInterstitial();
        ToggleBanner(true);
    });

    Ads().Banner().loaded.Add(this, &KRVAdHelper::BannerLoaded);
    Ads().Banner().loadFailed.Add(this, [](const std::string&) { isBannerAdCreated = false; });
    Ads().started.Add(this, &KRVAdHelper::NetworkStarted);
    Ads().shown.Add(this, &KRVAdHelper::AdShown);
}

void KRVAdHelper::OnFrame() { interstitialTimer += time::Delta(); }

void KRVAdHelper::OnPause(bool paused)
{
    SingletonPersistant::OnPause(paused);
    Ads().SetPaused(paused);
}

void KRVAdHelper::GDPRPopupFlow(std::function<void()> done)
{
    if (!KRVGDPRPopupShown) return ShowKRVGDPRPopup::Open();
    InitialiseSDKs();
    if (done) done();
}

void KRVAdHelper::InitialiseSDKs() { StartRoutine(InitialiseNetwork()); }

Routine KRVAdHelper::InitialiseNetwork()
{
    co_await EndOfFrame();
    if (KRVGDPRPopupShown && !std::exchange(isStarting, true))
    {
        using enum platform::AdFormat;
        Ads().SetConsent(true);
        Ads().SetUserId(advertising_ID);
        Ads().Start(platform::Settings().ads.appKey, {RewardedVideo, Interstitial, Banner});
        KRVFirebaseHelper::UserProperty("advertising_id", advertising_ID);
    }
    co_await EndOfFrame();
    OnAdSDKInitialised();
}

void KRVAdHelper::NetworkStarted()
{
    isAdSDKInitilized = true;
    CheckForInterstitial();
    CreateBanner();
    ToggleBanner(false);
}

// ---- Rewarded videos

void KRVAdHelper::AskForRewardedVideo(Tracked* owner, RewardedVideo video)
{
    ClearRewardedVideoSubscribers();
    for (auto& [event, answer] : {std::pair{&OnRewardedVideoWatched, &video.rewarded},
                                  {&OnRewardedVideoWatched_Closed, &video.rewardedAndClosed},
                                  {&OnRewardedVideoClosed, &video.closed},
                                  {&OnRewardedVideo_NoAds, &video.noAds},
                                  {&OnRewardedVideo_NoInternet, &video.noInternet}})
        if (*answer) event->Add(owner, *answer);
    ShowRewardedVideo(std::move(video.placement));
}

void KRVAdHelper::ClearRewardedVideoSubscribers()
{
    for (OneShotEvent* event : {&OnRewardedVideoWatched, &OnRewardedVideoWatched_Closed, &OnRewardedVideoClosed,
                                &OnRewardedVideo_NoAds, &OnRewardedVideo_NoInternet})
        event->Clear();
}

void KRVAdHelper::EndRewardedVideo(OneShotEvent& outcome)
{
    OneShotEvent answers = outcome; // which may ask for the next video
    ClearRewardedVideoSubscribers();
    answers();
}

bool KRVAdHelper::IsRewardedVideoAvailable() { return Ads().Rewarded().IsReady() || IsInterstitialReady(); }

void KRVAdHelper::ShowRewardedVideo(std::string placement)
{
    currentRewardedAdPlacement = placement;
    if (!net::IsOnline()) return AdsNotAvailable();
    if (Ads().Rewarded().IsReady())
    {
        CountUp(fb_watched_video, "watched_video");
        Ads().Rewarded().Show(placement);
    }
    else if (IsInterstitialReady())
    {
        isRewardedInterstitial = true;
        Ads().Interstitial().Show(placement);
    }
    else
        SearchForVideo();
}

void KRVAdHelper::AdsNotAvailable()
{
    if (net::IsOnline())
    {
        DisplayNoAdsEvent(currentRewardedAdPlacement);
        return EndRewardedVideo(OnRewardedVideo_NoAds);
    }
    DisplayNoInternetPopupEvent();
    EndRewardedVideo(OnRewardedVideo_NoInternet);
    ShowNoInternetPopup();
}

void KRVAdHelper::VideoOpened()
{
    isRewardOpen = true;
    isVideoAdRewarded = false;
    SetGameAudible(false);
    GetAdsStatusFirebaseEvent(AdType::Rewarded_Video, AdStatus::AdOpened);
}

void KRVAdHelper::VideoRewarded()
{
    if (!std::exchange(isRewardOpen, false)) return;
    interstitialTimer = 0;
    isVideoAdRewarded = true;
    TotalVideoAdsWatched = TotalVideoAdsWatched + 1;
    TotalRewardedAdsWatched = TotalRewardedAdsWatched + 1;
    PayRewardedVideo();
    CountUp(fb_reardedimpression, "rewarded_impression");
    GetVideoLevelWiseFirebaseEvent();
    InterstitialEvents("AdRewarded", "reward_video");
}

void KRVAdHelper::PayRewardedVideo()
{
    FirebaseEventAdsWatched("rewarded_video");
    currentRewardedAdPlacement.clear();
    whenClosed = OnRewardedVideoWatched_Closed; // the player may ask for another before that
    EndRewardedVideo(OnRewardedVideoWatched);
}

void KRVAdHelper::VideoClosed()
{
    isRewardOpen = false;
    interstitialTimer = 0;
    InterstitialEvents("AdClosed", "reward_video");
    SetGameAudible(true);
    if (std::exchange(isVideoAdRewarded, false))
        whenClosed();
    else
        EndRewardedVideo(OnRewardedVideoClosed);
}

// ---- Pages between levels

bool KRVAdHelper::IsInterstitialReady() { return Ads().Interstitial().IsReady(); }
void KRVAdHelper::LoadInterstitial() { Ads().Interstitial().Load(); }

void KRVAdHelper::CheckForInterstitial(float delay)
{
    if (isInterstitialOn != 0 && net::IsOnline()) CheckAgain(delay);
}

void KRVAdHelper::CheckAgain(float delay)
{
    checkInterstitialCoroutine.Stop();
    checkInterstitialCoroutine = StartRoutine(CheckForInterstitialWithDelay(delay));
}

Routine KRVAdHelper::CheckForInterstitialWithDelay(float delay)
{
    if (delay > 0) co_await Seconds(delay);
    if (isInterstitialLoaded)
    {
        while (!IsScreenLeft()) co_await EndOfFrame(); // over the loading it hides nothing, and takes no click
        if (interstitialTimer < static_cast<float>(InterstitialTimer())) co_return;
        CountUp(fb_interstitial_impression, "interstitial_impression");
        Ads().Interstitial().Show();
    }
    else if (!isInterstitialRequested)
    {
        isInterstitialRequested = net::IsOnline();
        LoadInterstitial();
    }
}

void KRVAdHelper::InterstitialLoaded()
{
    isInterstitialLoaded = true;
    isInterstitialRequested = false;
    checkInterstitialCoroutine.Stop(); // it was to see to this
}

void KRVAdHelper::InterstitialOpened()
{
    SetGameAudible(false);
    GetAdsStatusFirebaseEvent(AdType::Interstitial, AdStatus::AdOpened);
    FirebaseEventAdsWatched("interstitials");
}

void KRVAdHelper::InterstitialFailed()
{
    isInterstitialLoaded = isInterstitialRequested = false;
    interstitialTimer = 0;
    InterstitialEvents("AdShowFailed", "interstitial");
    SetGameAudible(true);
    CheckAgain(0);
    if (std::exchange(isRewardedInterstitial, false)) AdsNotAvailable();
}

void KRVAdHelper::InterstitialClosed()
{
    const bool isRewarded = std::exchange(isRewardedInterstitial, false);
    FirebaseEventAdsWatched("interstitials");
    interstitialTimer = 0;
    InterstitialEvents("AdClosed", "interstitial");
    SetGameAudible(true);
    const auto pause = PauseWindow::Instance();
    if (pause && pause->DialogInstance && pause->DialogInstance->IsShown && IsFreeDriving()) pause->Resume();
    isInterstitialLoaded = isInterstitialRequested = false;
    CheckForInterstitial(PauseAfterInterstitial);

    if (!isRewarded) return;
    RVInterstitials = RVInterstitials + 1;
    TotalVideoAdsWatched = TotalVideoAdsWatched + 1;
    PayRewardedVideo();
    whenClosed();
}

// ---- The banner

void KRVAdHelper::CreateBanner()
{
    const auto helper = Instance();
    if (!helper || !helper->isAdSDKInitilized || isBannerAdCreated || !KRVGDPRPopupShown) return;
    isBannerAdCreated = true;
    Ads().Banner().Load();
}

void KRVAdHelper::ToggleBanner(bool on)
{
    if (!isBannerAdCreated && on)
        CreateBanner();
    else if (on && !IsFreeDriving() && !ShowsResult(scenes::Active()->name))
        Ads().Banner().Show();
    else
        Ads().Banner().Hide();
}

// A banner shows itself when it comes, which may be late: only in a level is it welcome.
void KRVAdHelper::BannerLoaded()
{
    isBannerAdCreated = true;
    const std::string& scene = scenes::Active()->name;
    const bool isLevel = scene.find(CommonCitySceneToLoad()) != scene.npos;
    ToggleBanner(isLevel && IsInGameBannerOn() == 1);
}

// ---- What adverts earn

void KRVAdHelper::AdShown(const platform::AdImpression& ad)
{
    if (!ad.revenue || *ad.revenue <= 0) return;
    TotalRevenue = TotalRevenue + static_cast<float>(*ad.revenue * 100);
    const float total = TotalRevenue;
    AdValueEvent(ad.unit, static_cast<float>(*ad.revenue), ad.precision, total, ad.placement);
    KRVFirebaseHelper::UserProperty("ad_ltv", fmt::format("{}", total));
    for (int next = LtvEventCount + 1; next < std::ssize(CohortEventValues) && total >= CohortEventValues[next]; ++next)
    {
        LTVCohortEvents(CohortEventValues[next], total, ad.placement);
        LtvEventCount = next;
    }
}
