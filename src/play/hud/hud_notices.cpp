// What the instructor says, and how the car is.

#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "play/hud/notifications.h"
#include "play/hud/ui_manager.h"
#include "rules/collectible_text.h"
#include "rules/zones/judge.h"
#include "services/firebase_events_manager.h"
#include "vehicle/drive/level_controller.h"

using namespace KRVGameConstants;

namespace
{

std::string Loud(std::string_view text) { return text::ToUpper(text, GlobalLocalisation::LanguageCode()); }

// From the beginning of its animation, also where it shows already.
void ShowAnew(Object& panel)
{
    panel.SetActive(false);
    panel.SetActive(true);
}

}

void UIManager::ShowNotificationPanel(const Notice& notice, bool isImportant)
{
    if (notice.message.empty()) return;
    constexpr double Read = 1.5; // seconds that a praise stays at least, unless something is wrong
    const bool isPraised = rewardPenaltyNotification && rewardPenaltyNotification->IsActive();
    if (const double left = praisedAt + Read - time::Now(); isPraised && left > 0 && SelectedInstructorMood != "Stern")
        return void(StartRoutine(SayIn(static_cast<float>(left), notice, isImportant)));
    if (!notice.messageEnglish.empty())
        KRVFirebaseEventsManager::NoticeEvent().With("popup_shown_text", notice.messageEnglish).Send();
    const auto system = LowerNotificationSystem::Instance();
    if (system && isPraising && SelectedInstructorMood != "Happy")
        system->isImportantNotificationShowing = false;   // a warning is for now
    if (system && system->isImportantNotificationShowing) // it is counted once, however long it waits
        return system->HoldBack(this, [this, notice, isImportant] {
            ShowNotificationPanel({notice.message, "", notice.text}, isImportant);
        });
    HideBlinkersNotification(); // one speaks at a time
    if (rewardPenaltyNotification) HideReward();
    said = notice;
    isPraising = SelectedInstructorMood == "Happy";
    WriteNotices();
    lostStar->SetActive(SelectedInstructorMood == "Stern" && HasJustLostStar());
    ShowAnew(*notificationPanel); // with the portrait of the mood that the caller has set
    if (system && isImportant) system->isImportantNotificationShowing = true;
}

// What a crash was about, and how the car is now, are told one right after the other.
bool UIManager::HasJustLostStar()
{
    constexpr double Moment = 1; // seconds
    const bool isNew = judge::HasErredSince(deedTold) && !judge::deeds.empty();
    if (isNew && gameMode != GameMode::Challenge && judge::CostsStar(judge::deeds.back())) lostStarAt = time::Now();
    return time::Now() - lostStarAt < Moment;
}

Routine UIManager::SayIn(float seconds, Notice notice, bool isImportant)
{
    const std::string mood = SelectedInstructorMood;
    const int before = timesHidden;
    co_await Seconds(seconds);
    if (timesHidden != before) co_return;
    SelectedInstructorMood = mood;
    ShowNotificationPanel(notice, isImportant);
}

void UIManager::ShowRewardPenaltyNotification(int reward, const Notice& reason)
{
    const auto system = LowerNotificationSystem::Instance();
    if (system && reward <= 0 && isPraising) system->isImportantNotificationShowing = false; // blame is for now
    const bool canWait = reward > 0 && notificationPanel->IsActive(); // such as a green light, behind a lesson's praise
    if (system && (system->isImportantNotificationShowing || canWait))
    {
        constexpr double Stale = 3; // seconds: nobody knows any more what a praise is for
        if (reward > 0 && system->OnNotificationShown.HasHandlers()) return;
        return system->HoldBack(this, [=, this, since = time::Now()] {
            if (reward <= 0 || time::Now() - since < Stale) ShowRewardPenaltyNotification(reward, reason);
        });
    }
    SelectedInstructorMood = reward > 0 ? "Happy" : "Stern";
    if (reward <= 0)
    {
        if (penaltySound) penaltySound->Play();
        return ShowNotificationPanel(reason, false);
    }
    HideBlinkersNotification();
    notificationPanel->SetActive(false);
    // A yield sign, say, and those who were let go first there: one praise for both.
    constexpr double Together = 1; // seconds
    const double now = time::Now();
    praised = reason;
    praisedCoins = reward + (now - std::exchange(praisedAt, now) < Together ? praisedCoins : 0);
    WriteNotices();
    if (rewardPenaltyNotification) ShowAnew(*rewardPenaltyNotification);
}

void UIManager::WriteNotices()
{
    notificationTextCenter->SetText(Loud(said.Words()));
    if (rewardText) rewardText->SetText(Loud(praised.Words()));
    if (coinsRewardText)
        coinsRewardText->SetText(Loud(fmt::format("+{} {}", praisedCoins, CoinsAddedText.FormatValue())));
}

void UIManager::HideNotices()
{
    ++timesHidden;
    notificationPanel->SetActive(false);
    if (rewardPenaltyNotification) rewardPenaltyNotification->SetActive(false);
    if (const auto system = LowerNotificationSystem::Instance())
    {
        system->OnNotificationShown.Clear();
        system->isImportantNotificationShowing = false;
    }
}

void UIManager::HideReward() { rewardPenaltyNotification->SetActive(false); }

void UIManager::ShowBlinkersNotification()
{
    constexpr float Time = 5; // seconds
    ShowAnew(*Layout().blinkersNotificationPanel);
    CallLater("HideBlinkersNotification", Time);
}

void UIManager::HideBlinkersNotification()
{
    if (const auto& panel = Layout().blinkersNotificationPanel) panel->SetActive(false);
}

void UIManager::UpdateDamage()
{
    const auto level = LevelController::Instance();
    if (!level) return;
    const float health =
        Clamp01(static_cast<float>(level->currentDamage) / static_cast<float>(std::max(level->maxDamage, 1)));
    DamageFill->Owner().Parent()->SetActive(!IsInFirstLessons()); // no bump costs anything there
    DamageFill->fillAmount = health;
    DamageFill->color = Lerp(NoHealthColor, FullHealthColor, health);
}

// For both hands: the player may change them.
void UIManager::HideTutorial()
{
    for (const auto& layout : {leftHand, rightHand})
        if (layout->tutorialPanel) layout->tutorialPanel->SetActive(false);
}

void UIManager::EndFirstDriveTutorial()
{
    const Object* panel = Layout().tutorialPanel;
    if (!panel || !panel->IsActive()) return;
    HideTutorial();
    AnalyticsEvent("ftue").With("first_time_tutorial_screen", "shown").Send();
    KRVFirebaseHelper::LogFireBaseEvent("first_time_tutorial_screen");
}

void UIManager::PlayAnimCoin()
{
    if (const auto text = CollectibleText::Instance()) text->PlayCoinAnimation();
}

void UIManager::PlayAnimBP()
{
    if (const auto text = CollectibleText::Instance()) text->playBPAnimation();
}
