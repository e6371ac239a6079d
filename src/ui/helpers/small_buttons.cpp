#include "ui/helpers/small_buttons.h"

#include "core/state/device.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/net/http.h"
#include "engine/storage/preferences.h"
#include "services/game_services_helper.h"
#include "services/gdpr_popup.h"

SCENE_FIELDS(OnButtonClickGameCenter)
SCENE_FIELDS(OnButtonClickPrivacyPolicy)
SCENE_FIELDS(OnButtonClickTermsOfService)

void OnButtonClickGameCenter::OnClick()
{
    if (!net::IsOnline()) return KRVGameConstants::ShowNoInternetPopup();
    GameServicesHelper::openAchievements();
}

void OnButtonClickPrivacyPolicy::OnClick()
{
    ShowKRVGDPRPopup::Read({.path = "/corporate/privacy-policy-mobile.asp", .key = "Consent.Privacy"});
}

void OnButtonClickTermsOfService::OnClick() { ShowKRVGDPRPopup::Read(ShowKRVGDPRPopup::Terms); }
