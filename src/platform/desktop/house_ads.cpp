#include "platform/desktop/house_ads.h"

#include "engine/core/math.h"
#include "engine/core/object.h"
#include "platform/desktop/house_ad_screen.h"
#include "platform/later.h"
#include "platform/settings.h"

namespace platform
{

namespace
{
constexpr float LoadTime = 0.5f; // seconds
constexpr float ShortestPause = 5, LongestPause = 60;
}

void HouseAd::Load()
{
    if (state != State::Empty) return;
    state = State::Loading;
    Later([this] { FinishLoad(); }, LoadTime + pause);
}

void HouseAd::FinishLoad()
{
    if (ads.HasAdvert(format))
    {
        pause = 0;
        state = State::Ready;
        return ready();
    }
    // Asking again at once must not keep the game busy with it.
    pause = Clamp(pause * 2, ShortestPause, LongestPause);
    state = State::Empty;
    if (format == AdFormat::RewardedVideo) Load();
    loadFailed("there is no advert");
}

void HouseAd::Show(std::string_view where)
{
    if (state != State::Ready) return void(Later([this] { showFailed("no advert is loaded"); }));
    state = State::Showing;
    placement = where;
    Later([this] { Open(); });
}

void HouseAd::Open()
{
    if (!ads.Open(*this))
    {
        state = State::Empty;
        if (format == AdFormat::RewardedVideo) Load();
        return showFailed("the advert can't be shown now");
    }
    opened();
    ads.shown({.unit = "house", .placement = placement, .network = "house"});
}

void HouseAd::Watched()
{
    if (format == AdFormat::RewardedVideo) rewarded(placement);
}

void HouseAd::Close()
{
    state = State::Empty;
    if (format == AdFormat::RewardedVideo) Load();
    closed();
}

void HouseAds::Start(std::string_view, const std::vector<AdFormat>& formats)
{
    Later([this] { started(); });
    if (std::ranges::find(formats, AdFormat::RewardedVideo) != formats.end()) rewarded.Load();
}

bool HouseAds::HasAdvert(AdFormat format) const
{
    const AdSettings& settings = Settings().ads;
    return format == AdFormat::RewardedVideo  ? settings.rewardedVideos
           : format == AdFormat::Interstitial ? settings.interstitials
                                              : settings.banners;
}

bool HouseAds::Open(HouseAd& ad)
{
    const Object* original = resources::Load<Object>("Platform/HouseAd");
    if (!original) return false;
    Object& screen = Instantiate(*original, nullptr, [&](Object& made) { made.Get<HouseAdScreen>()->Show(ad); });
    KeepAcrossScenes(screen);
    return true;
}

void HouseBanner::Load()
{
    Later(
        [this] {
            if (!ads.HasAdvert(AdFormat::Banner)) return loadFailed("there is no banner");
            if (!strip)
            {
                strip = Instantiate(*resources::Load<Object>("Platform/Banner"));
                KeepAcrossScenes(*strip);
            }
            loaded();
        },
        LoadTime);
}

void HouseBanner::Show()
{
    if (strip) strip->SetActive(true);
}
void HouseBanner::Hide()
{
    if (strip) strip->SetActive(false);
}
void HouseBanner::Destroy() { ::engine::Destroy(strip.Get()); }

}
