/*
 * Shows the tracking question and passes the player's answer on. InitAppTracking prepares the view
 * and then starts the primer, which app() looks up anew each time and which may be absent. From
 * then on the primer's toggled signal shows or hides the view, and the buttons send their answer
 * back to the primer through Answer. The view keeps no answer itself.
 */
#include "older/services/tracking_view.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "platform/consent.h"

SCENE_FIELDS(ATTSkin, FontStyle, Border, Bg, gdprCharacter, gameOverCharacter, Logo, ButtonEnableATT, ButtonDisableATT)
SCENE_FIELDS(AppTrackginTransperencyView, Skin, AllTexts, imgBorder, imgGdprCharacter, imgGameOverCharacter, imgLogo,
             imgBg, btnEnableAtt, btnDisableAtt, gdprView, gameOverView, ATTSource)
SCENE_OPERATIONS(AppTrackginTransperencyView, Init, ToggleATTPopUp, HideAllViews, EnableView, ApplySkin, OnAccept,
                 OnDeny, OnSettings)
SCENE_FIELDS(AppTrackingTransperencyController, ATTView)
SCENE_NEEDS(AppTrackingTransperencyController, ATTView)
SCENE_OPERATIONS(AppTrackingTransperencyController, InitAppTracking, LogATTStatus, RequestATTAuthorisation)

void AppTrackginTransperencyView::Init()
{
    for (const auto& button : btnEnableAtt) button->clicked.Add(this, &AppTrackginTransperencyView::OnAccept);
    for (const auto& button : btnDisableAtt) button->clicked.Add(this, &AppTrackginTransperencyView::OnDeny);
    if (auto* primer = app()) primer->toggled.Add(this, &AppTrackginTransperencyView::ToggleATTPopUp);
}

void AppTrackginTransperencyView::Answer(ATTPrimerState answer)
{
    if (auto* primer = app()) primer->NotifyATTController(answer);
}

void AppTrackginTransperencyView::ToggleATTPopUp(bool on)
{
    const auto* primer = app();
    // When the primer was opened from the settings, the view is neither shown nor hidden.
    if (!primer || primer->Source == ATTPrimerSource::Settings) return;
    if (!on) return HideAllViews();
    EnableView();
    if (gameOverView) gameOverView->SetActive(true);
}

void AppTrackginTransperencyView::HideAllViews()
{
    Owner().SetActive(false);
    // gdprView is left as it is, here and when the view is shown.
    if (gameOverView) gameOverView->SetActive(false);
}

void AppTrackginTransperencyView::ApplySkin()
{
    // Without a skin, the look that the scene gave stays.
    if (!Skin) return;
    for (const auto& text : AllTexts) text->font = Skin->FontStyle;
    // An empty picture is handed on to the buttons too, unlike the images below, which keep their
    // own where the skin has none.
    const auto dress = [](const std::vector<Ref<Button>>& buttons, const Ref<Sprite>& picture) {
        for (const auto& button : buttons)
            if (auto* image = button->Get<Image>()) image->sprite = picture;
    };
    dress(btnEnableAtt, Skin->ButtonEnableATT);
    dress(btnDisableAtt, Skin->ButtonDisableATT);
    const std::pair<Image*, Sprite*> pictures[]{{imgBorder.Get(), Skin->Border.Get()},
                                                {imgBg.Get(), Skin->Bg.Get()},
                                                {imgLogo.Get(), Skin->Logo.Get()},
                                                {imgGdprCharacter.Get(), Skin->gdprCharacter.Get()},
                                                {imgGameOverCharacter.Get(), Skin->gameOverCharacter.Get()}};
    for (const auto& [image, picture] : pictures)
        if (image && picture) image->sprite = picture;
}

void AppTrackingTransperencyController::InitAppTracking()
{
    // Init comes before InitATT, so that the view already listens if the primer toggles it while
    // starting.
    ATTView->Init();
    ATTView->ApplySkin();
    if (auto* primer = app()) primer->InitATT();
}

bool AppTrackingTransperencyController::IsDenied()
{
    // Asked anew at each call; any state other than Denied, also one not decided yet, gives false.
    return platform::Consent().Tracking() == platform::TrackingPermission::Denied;
}

void AppTrackingTransperencyController::LogATTStatus() const
{
    log::Debug("tracking: {}", EnumName(platform::Consent().Tracking()));
}
