/*
 * Asks the player, in a dialog of the game, whether tracking is welcome, before the device asks
 * the same. InitATT stores that the question was shown and opens the dialog; its result comes back
 * through Answered to NotifyATTController, which stores the answer and calls the device's own
 * question only after a yes. The stored state and count decide in IsCompleted whether the question
 * may come again.
 */
#include "services/app_tracking.h"

#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "platform/consent.h"
#include "services/firebase_helper.h"
#include "services/gdpr_popup.h"

SCENE_FIELDS(AppTrackingTransparencyApplication, Source, toggled)
SCENE_OPERATIONS(AppTrackingTransparencyApplication, InitATT)

using namespace KRVGameConstants;

namespace
{
Stored<ATTPrimerState, int> State{"AppTrackingTransparencyState", ATTPrimerState::Show};
Stored<int> PopUpCount{"AppTrackingTransparencyPopUpCount", 0};
Stored<int> LastSession{"AppTrackingTransparencySession", 0};
}

bool AppTrackingTransparencyApplication::IsCompleted()
{
    // A denial alone does not complete it: the question returns until it was shown ATTSessionCount
    // times.
    return State == ATTPrimerState::Accepted || PopUpCount >= ATTSessionCount;
}

bool AppTrackingTransparencyApplication::CanShow() const
{
    // Only reports the device's refusal; the result below does not depend on it. Each call can
    // send this event.
    if (platform::Consent().Tracking() == platform::TrackingPermission::Denied)
        AnalyticsEvent("get_device_settings_att").With("source", "GameOver").With("status", "denied").Send();
    return !IsCompleted();
}

void AppTrackingTransparencyApplication::InitATT()
{
    if (!IsValidVersion || !CanShow()) return;
    // Replaces an earlier denial. An acceptance cannot be lost here, since CanShow is false after
    // one.
    State = ATTPrimerState::Show;
    // Raised before Tell, so that session_count includes this showing: the first one tells 1.
    PopUpCount = PopUpCount + 1;
    LastSession = SessionCounter;
    Tell("shown");
    toggled(true);
    if (auto* dialog = Get<DialogInstance>())
        dialog->Show({.TextKey = "Tracking.Message",
                      .DoneCallback = {this, &AppTrackingTransparencyApplication::Answered},
                      .Buttons = DialogButtonsType::Text,
                      .ButtonText = {LocalisableText::CreateLocalised("Tracking.Deny"),
                                     LocalisableText::CreateLocalised("Tracking.Allow")}});
}

void AppTrackingTransparencyApplication::Answered(DialogInstance& dialog)
{
    // Result 1 stands for Allow, the second button counted from 0; any other result is a denial.
    NotifyATTController(dialog.DialogResultCustom == 1 ? ATTPrimerState::Accepted : ATTPrimerState::Denied);
}

void AppTrackingTransparencyApplication::NotifyATTController(ATTPrimerState answer)
{
    const bool isAllowed = answer == ATTPrimerState::Accepted;
    State = answer;
    toggled(false);
    Tell("tap", isAllowed ? "allow" : "deny");
    if (isAllowed) platform::Consent().AskForTracking(); // now the device asks
    // Either answer lets the consent popup go on, but only if the question was asked from there.
    if (ShowKRVGDPRPopup::Instance() && Source == ATTPrimerSource::GDPR) ShowKRVGDPRPopup::agreed();
}

void AppTrackingTransparencyApplication::Tell(const char* action, const char* button) const
{
    AnalyticsEvent("display_att_popup_custom")
        .With("action", action)
        .WithAny("button_name", std::string(button))
        .With("session_count", PopUpCount.Get())
        .With("content_name", ChapterPlayed())
        .With("content_type", text::ToLower(EnumName(gameMode.Get())))
        .With("level", LastPlayedLevelNo.Get())
        .With("source", std::string(EnumName(Source)))
        .Send();
}
