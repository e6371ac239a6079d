// The game's adverts: a page between two levels now and then, a banner, and videos that pay a reward.
//
//     KRVAdHelper::AskForRewardedVideo(this, {
//         .placement = RewardedAdPlacements::Revive_Video,
//         .rewarded = [this] { Revive(); },
//         .noAds = [this] { ShowNoAds(); }, // is counted already
//     });
//
// Nothing is loaded or shown before the player has agreed to it.
#pragma once

#include "core/boot/boot_signals.h"
#include "framework/game/singleton.h"
#include "platform/ads.h"
#include "services/one_shot_event.h"

// What a screen wants to happen. One of these comes, or `rewarded` and then `rewardedAndClosed`; what is left out does not
// matter to the screen.
struct RewardedVideo
{
    std::string placement;                   // the place in the game that asks: rewarded_ad_placements.h
    std::function<void()> rewarded;          // the player has earned it; the video may still cover the screen
    std::function<void()> rewardedAndClosed; // and the game can be seen again
    std::function<void()> closed;            // before it was earned
    std::function<void()> noAds;             // none was found, or it could not be shown
    std::function<void()> noInternet;        // the player has been told so
};

class KRVAdHelper : public SingletonPersistant<KRVAdHelper>
{
    COMPONENT(KRVAdHelper)

public:
    // ---- Rewarded videos

    // Takes the place of what was asked for before. The answers go with their owner.
    static void AskForRewardedVideo(Tracked* owner, RewardedVideo video);
    // A page that is ready serves where no video is.
    static bool IsRewardedVideoAvailable();
    static const std::string& CurrentPlacementID() { return currentRewardedAdPlacement; }

    // A player waits for a video while none is ready: ui/ shows a popup, which ends with one of the first two.
    static void ShowRewardedVideoAfterSearch() { ShowRewardedVideo(currentRewardedAdPlacement); }
    static void AdsNotAvailable();
    static inline void (*SearchForVideo)() = AdsNotAvailable;

    // What AskForRewardedVideo listens to. Each outcome takes all these handlers away.
    static inline OneShotEvent OnRewardedVideoWatched, OnRewardedVideoWatched_Closed, OnRewardedVideoClosed,
        OnRewardedVideo_NoAds, OnRewardedVideo_NoInternet;
    static void ClearRewardedVideoSubscribers();
    static void ShowRewardedVideo(std::string placement);

    // ---- Pages between levels

    // Asks for one. If it is there, and the last is long enough ago, it opens as the player leaves the screen; else this sees
    // to it that one comes.
    void CheckForInterstitial(float delay = 0);
    void RestartInterstitialTimer() { interstitialTimer = 0; } // the player has just seen something like one
    static bool IsInterstitialReady();
    static void LoadInterstitial();

    // ---- The banner at the top

    // Never in the free drive, nor on results: at their top stand instructors, crates, the purse or a cup.
    static void ToggleBanner(bool on);

    // ---- The start

    static inline Event<>& OnAdSDKInitialised = boot::adsReady;

    // Asks a player who has not agreed yet, who is then led on to the game; else starts the adverts and calls back.
    void GDPRPopupFlow(std::function<void()> done = {});
    void InitialiseSDKs();

private:
    void GameSetup() override;
    void OnFrame() override;
    void OnPause(bool paused) override;

    Routine InitialiseNetwork();
    void NetworkStarted();
    Routine CheckForInterstitialWithDelay(float delay);
    void CheckAgain(float delay);

    void InterstitialLoaded();
    void InterstitialOpened();
    void InterstitialClosed();
    void InterstitialFailed();
    void VideoOpened();
    void VideoRewarded();
    void VideoClosed();
    static void CreateBanner();
    void BannerLoaded();
    void AdShown(const platform::AdImpression& ad);

    void PayRewardedVideo();
    static void EndRewardedVideo(OneShotEvent& outcome);

    static inline std::string currentRewardedAdPlacement;
    static inline bool isBannerAdCreated = false;
    static inline bool isRewardedInterstitial = false; // the page on the screen stands in for a video

    bool isStarting = false, isAdSDKInitilized = false;
    bool isRewardOpen = false, isVideoAdRewarded = false; // of the one on the screen: it pays once
    OneShotEvent whenClosed;                              // handlers that wait for the end of a video that has paid
    float interstitialTimer = 0;                          // seconds of game time since the last advert
    RoutineHandle checkInterstitialCoroutine;
};
