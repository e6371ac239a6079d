#include "ui/helpers/small_buttons.h"

#include "core/state/device.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/net/http.h"
#include "engine/storage/preferences.h"
#include "services/game_services_helper.h"
#include "services/gdpr_popup.h"

SCENE_FIELDS(NewIconBlip, Key, tapcounter)
SCENE_OPERATIONS(NewIconBlip, UpdateBlip)
SCENE_FIELDS(OnButtonClickGameCenter)
SCENE_FIELDS(OnButtonClickLoadSceneAdditive, SceneName)
SCENE_FIELDS(OnButtonClickPrivacyPolicy)
SCENE_FIELDS(OnButtonClickTermsOfService)
SCENE_FIELDS(EnableDisableObjectsFTUE, FTUEKey, ObjectsToEnable, ObjectsToDisable)
SCENE_FIELDS(TickmarkScript)
SCENE_OPERATIONS(TickmarkScript, showTickMark, Hide)

void NewIconBlip::OnEnable()
{
    if (auto* badge = Get<engine::Group>()) badge->opacity = preferences::Has(Key) ? 0 : 1;
}

void NewIconBlip::UpdateBlip()
{
    preferences::SetInt(Key, tapcounter);
    preferences::Save();
    OnEnable();
}

void OnButtonClickGameCenter::OnClick()
{
    if (!net::IsOnline()) return KRVGameConstants::ShowNoInternetPopup();
    GameServicesHelper::openAchievements();
}

void OnButtonClickLoadSceneAdditive::OnClick() { scenes::Add(SceneName); }

void OnButtonClickPrivacyPolicy::OnClick()
{
    ShowKRVGDPRPopup::Read({.path = "/corporate/privacy-policy-mobile.asp", .key = "Consent.Privacy"});
}

void OnButtonClickTermsOfService::OnClick() { ShowKRVGDPRPopup::Read(ShowKRVGDPRPopup::Terms); }

void EnableDisableObjectsFTUE::OnEnable()
{
    if (preferences::Has(FTUEKey)) return;
    for (const auto& object : ObjectsToEnable) object->SetActive(true);
    for (const auto& object : ObjectsToDisable) object->SetActive(false);
    preferences::SetInt(FTUEKey, 1);
    preferences::Save();
}

void TickmarkScript::showTickMark()
{
    constexpr float Shown = 2; // seconds
    Owner().SetActive(true);
    CancelCall("Hide");
    CallLater("Hide", Shown);
}
