#include "older/services/banner_components.h"

#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "services/ad_helper.h"

SCENE_FIELDS(ShowHideBannerInterimRewards)
SCENE_FIELDS(OndisableShowBanner)
SCENE_FIELDS(ShowHideAdbanner, ShowOnStart, HideOnDestroy, isInGame)

void ShowHideAdbanner::Toggle(bool on) const
{
    KRVAdHelper::ToggleBanner(on && (!isInGame || KRVGameConstants::IsInGameBannerOn() != 0));
}

void ShowHideBannerInterimRewards::OnEnable() { KRVAdHelper::ToggleBanner(false); }
void ShowHideBannerInterimRewards::OnDisable()
{
    if (scenes::Active()->name != KRVGameConstants::Main_Menu()) KRVAdHelper::ToggleBanner(true);
}

void OndisableShowBanner::OnDisable() { KRVAdHelper::ToggleBanner(true); }
