// Adverts: full-screen ones between two games, videos that pay a reward when they were watched to the end,
// and a banner at the top of the screen.
//
//     Ads().Start(settings.appKey, {AdFormat::RewardedVideo, AdFormat::Interstitial, AdFormat::Banner});
//     ...
//     if (Ads().Rewarded().IsReady()) Ads().Rewarded().Show("revive_video");
//
// Events come in a later frame, never within the call that led to them.
#pragma once

#include "engine/core/event.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform
{

enum class AdFormat { RewardedVideo, Interstitial, Banner };

// One advert was shown.
struct AdImpression
{
    std::string unit, placement, network, precision;
    std::optional<double> revenue; // none where the network does not say
};

// An advert that covers the screen until it is closed: an interstitial or a rewarded video.
class FullScreenAd
{
public:
    virtual ~FullScreenAd() = default;

    // Rewarded videos load by themselves; an interstitial is asked for before every show.
    virtual void Load() = 0;
    virtual bool IsReady() const = 0;
    // Under a placement: the name of the place in the game that shows it.
    virtual void Show(std::string_view placement = "") = 0;

    Event<> ready;
    Event<std::string> loadFailed; // why; a service that finds nothing takes longer from one try to the next
    Event<> opened;
    Event<std::string> showFailed; // why; the advert is gone
    Event<std::string> rewarded;   // the placement; only of rewarded videos, always before they close
    Event<> closed;                // once for each that opened
};

class BannerAd
{
public:
    virtual ~BannerAd() = default;

    // Shows itself when it has loaded.
    virtual void Load() = 0;
    virtual void Show() = 0;
    virtual void Hide() = 0;
    virtual void Destroy() = 0;

    Event<> loaded;
    Event<std::string> loadFailed;
};

class AdService
{
public:
    virtual ~AdService() = default;

    // Before the start: what the player has agreed to, and the id for the advertisers.
    virtual void SetConsent(bool given) = 0;
    virtual void SetUserId(std::string_view id) = 0;
    virtual void Start(std::string_view appKey, const std::vector<AdFormat>& formats) = 0;
    virtual void SetPaused(bool paused) = 0; // the application went to the background, or came back

    virtual FullScreenAd& Interstitial() = 0;
    virtual FullScreenAd& Rewarded() = 0;
    virtual BannerAd& Banner() = 0;

    Event<> started;
    Event<const AdImpression&> shown;
};

AdService& Ads();

}
