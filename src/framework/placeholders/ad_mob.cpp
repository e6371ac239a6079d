#include "framework/placeholders/ad_mob.h"

#include "engine/core/field_types.h"

namespace framework
{

SCENE_FIELDS(AdMob, TagForChildDirectedTreatment, IsDesignedForFamilies, KeyWords, TestDevices, BackgroundColor)
SCENE_FIELDS(AdMobManager, AdmobUnitIdAndroid, AdmobUnitIdIos, Adverts)
SCENE_OPERATIONS(AdMobManager, ShowBanner, HideBanner, ShowInterstitialBanner)
SCENE_FIELDS(ShowHideAdvert, ShowOnStart, HideOnDestroy)

}
