// Stands in for an advertising service that the game is not connected to. The game's adverts are those of
// platform/ads.h.
#pragma once

#include "engine/core/math.h"
#include "framework/game/singleton.h"

#include <chrono>
#include <string>
#include <vector>

namespace framework
{

struct AdMob
{
    bool TagForChildDirectedTreatment = true, IsDesignedForFamilies = false;
    std::vector<std::string> KeyWords, TestDevices;
    std::chrono::year_month_day Birthday{std::chrono::year(1985), std::chrono::January, std::chrono::day(1)};
    Color BackgroundColor;
};

class AdMobManager : public SingletonPersistant<AdMobManager>
{
    COMPONENT(AdMobManager)

public:
    std::string AdmobUnitIdAndroid, AdmobUnitIdIos;
    AdMob Adverts;

    void ShowBanner() {}
    void HideBanner() {}
    void ShowInterstitialBanner() {}
};

class ShowHideAdvert : public Component
{
    COMPONENT(ShowHideAdvert)

public:
    bool ShowOnStart = true, HideOnDestroy = true;
};

}
