#include "services/gdpr_popup.h"

#include "core/once.h"
#include "core/state/device.h"
#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/net/http.h"
#include "platform/settings.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"

SCENE_OPERATIONS(ShowKRVGDPRPopup, ShowPopUp, ClosePopUp, TermsOfService, PrivacyPolicy)

using namespace KRVGameConstants;
using KRVFirebaseHelper::LogFireBaseEvent;

void ShowKRVGDPRPopup::Open()
{
    if (!Instance()) Instantiate(*resources::Load<Object>("Dialog/ConsentPopup"));
    Instance()->ShowPopUp();
}

bool ShowKRVGDPRPopup::IsShown()
{
    const auto popup = Instance();
    const auto* dialog = popup ? popup->Get<DialogInstance>() : nullptr;
    return dialog && dialog->IsShown;
}

void ShowKRVGDPRPopup::ShowPopUp()
{
    if (IsShown()) return;
    LogFireBaseEvent("privacy_popup_shown", "shown", "shown");
    Get<DialogInstance>()->Show({.TextKey = "Consent.Message",
                                 .DoneCallback = {this, &ShowKRVGDPRPopup::DoneCallback},
                                 .Buttons = DialogButtonsType::Custom});
}

void ShowKRVGDPRPopup::ClosePopUp() { Get<DialogInstance>()->DoneOk(); }

void ShowKRVGDPRPopup::DoneCallback(DialogInstance& dialog)
{
    if (dialog.DialogResult != DialogResultType::Ok) return;
    KRVGDPRPopupShown = true;
    if (Once("FTUE_ad_permission"))
    {
        LogFireBaseEvent("ftue", "ad_permission", "accept");
        LogFireBaseEvent("ftue_ad_permission", "accept", "accept");
        LogFireBaseEvent("ftue", "chapter_name", "career");
        KRVFirebaseEventsManager::FTUEChapterName("career");
    }
    LogFireBaseEvent("privacy_popup_accept", "action", "accept");
    if (const auto adverts = KRVAdHelper::Instance()) adverts->GDPRPopupFlow();
    agreed();
}

const ShowKRVGDPRPopup::Document ShowKRVGDPRPopup::Terms{
    .path = "/corporate/terms-of-service.asp", .key = "Consent.Terms", .event = "tos", .action = "tap"};
const ShowKRVGDPRPopup::Document ShowKRVGDPRPopup::Privacy{
    .path = "/corporate/privacy-policy.asp", .key = "Consent.Privacy", .event = "privacy_policy", .action = "accept"};

void ShowKRVGDPRPopup::TermsOfService() { Read(Terms); }
void ShowKRVGDPRPopup::PrivacyPolicy() { Read(Privacy); }

void ShowKRVGDPRPopup::Read(const Document& document)
{
    const std::string& website = platform::Settings().website;
    if (!website.empty() && !net::IsOnline()) return ShowNoInternetPopup();
    if (document.event) LogFireBaseEvent(document.event, document.action, document.action);
    if (!website.empty()) return app::OpenWebPage(website + document.path);
    const std::string key = document.key;
    Instantiate(*resources::Load<Object>("Dialog/Document"))
        .Get<DialogInstance>()
        ->Show({.TitleKey = key, .TextKey = key + "Text"});
}
