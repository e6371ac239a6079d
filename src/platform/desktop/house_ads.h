// The game's own adverts: its cars, and tips for driving. They pay nothing and need no connection.
#pragma once

#include "engine/core/object.h"
#include "platform/ads.h"

namespace platform
{

class HouseAds;

class HouseAd final : public FullScreenAd
{
public:
    HouseAd(HouseAds& ads, AdFormat format) : format(format), ads(ads) {}

    void Load() override;
    bool IsReady() const override { return state == State::Ready; }
    void Show(std::string_view placement) override;

    // What its screen tells: the player has seen it to the end, has closed it.
    void Watched();
    void Close();

    const AdFormat format;
    std::string placement; // of the last show

private:
    enum class State { Empty, Loading, Ready, Showing };
    void FinishLoad();
    void Open();

    HouseAds& ads;
    State state = State::Empty;
    float pause = 0; // seconds that the next load waits, after loads that found nothing
};

class HouseBanner final : public BannerAd
{
public:
    explicit HouseBanner(HouseAds& ads) : ads(ads) {}

    void Load() override;
    void Show() override;
    void Hide() override;
    void Destroy() override;

private:
    HouseAds& ads;
    Ref<Object> strip;
};

class HouseAds : public AdService
{
public:
    void SetConsent(bool) override {} // these adverts follow no player
    void SetUserId(std::string_view) override {}
    void Start(std::string_view appKey, const std::vector<AdFormat>& formats) override;
    void SetPaused(bool) override {}

    HouseAd& Interstitial() override { return interstitial; }
    HouseAd& Rewarded() override { return rewarded; }
    HouseBanner& Banner() override { return banner; }

protected:
    friend class HouseAd;
    friend class HouseBanner;
    virtual bool HasAdvert(AdFormat format) const;
    // Brings the advert before the player; false where that can't be done.
    virtual bool Open(HouseAd& ad);

private:
    HouseAd interstitial{*this, AdFormat::Interstitial};
    HouseAd rewarded{*this, AdFormat::RewardedVideo};
    HouseBanner banner{*this};
};

}
