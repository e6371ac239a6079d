// What the instructor says, and how the car is.

#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "play/hud/notifications.h"
#include "play/hud/ui_manager.h"
#include "play/kinds/drive_kind.h"
#include "rules/collectible_text.h"
#include "rules/zones/judge.h"
#include "services/firebase_events_manager.h"
#include "vehicle/drive/level_controller.h"

using namespace KRVGameConstants;

namespace
{

constexpr double LongAgo = -1000, ReadLoss = 2.5; // seconds; the latter for what has cost a star

std::string Loud(std::string_view text) { return text::ToUpper(text, GlobalLocalisation::LanguageCode()); }

// From the beginning of its animation, also where it shows already.
void ShowAnew(Object& panel)
{
    panel.SetActive(false);
    panel.SetActive(true);
}

}

void UIManager::ShowNotificationPanel(Mood mood, const Notice& notice, bool isImportant)
{
    const size_t deed = mood == Mood::Stern ? StarLostNow() : 0;
    if (notice.message.empty()) return;
    if (!notice.messageEnglish.empty())
        KRVFirebaseEventsManager::NoticeEvent().With("popup_shown_text", notice.messageEnglish).Send();
    Say({mood, notice, isImportant, deed});
}

void UIManager::Say(const Remark& remark)
{
    if (!remark.notice.Holds()) return;
    if (const double wait = WaitOf(remark); wait > 0)
        return void(StartRoutine(SayIn(static_cast<float>(wait), remark)));
    const auto system = LowerNotificationSystem::Instance();
    const bool isForNow =
        remark.deed > 0 || (said.mood == Mood::Happy && remark.mood != Mood::Happy) || !said.notice.Holds();
    if (system && isForNow) system->isImportantNotificationShowing = false;
    if (system && system->isImportantNotificationShowing)
        return system->HoldBack(this, [this, remark] { Say(remark); });
    HideBlinkersNotification(); // one speaks at a time
    if (rewardPenaltyNotification) HideReward();
    constexpr double Read = 3; // seconds
    const bool isCutShort = notificationPanel->IsActive() && time::Now() - saidAt < Read;
    if (isCutShort && said.mood != Mood::Stern && remark.mood == Mood::Stern)
        pushedOut = said, pushedOutAt = time::Now();
    said = remark;
    saidAt = time::Now();
    WriteNotices();
    lostStar->SetActive(remark.deed > 0);
    SelectedInstructorMood = remark.mood; // for the portrait
    ShowAnew(*notificationPanel);
    if (system && remark.isImportant) system->isImportantNotificationShowing = true;
}

// Seconds. A praise can be read unless something is wrong, and what has cost a star in any case. How the car is after a crash
// belongs to the same deed.
double UIManager::WaitOf(const Remark& next) const
{
    constexpr double ReadPraise = 1.5;
    const double now = time::Now();
    if (next.mood != Mood::Stern && rewardPenaltyNotification && rewardPenaltyNotification->IsActive())
        return praisedAt + ReadPraise - now;
    const bool isLossShown = notificationPanel->IsActive() && said.deed > 0;
    return isLossShown && next.deed != said.deed ? saidAt + ReadLoss - now : 0;
}

// The number of the deed that has cost it; 0: none.
size_t UIManager::StarLostNow()
{
    const bool isNew = judge::HasErredSince(deedTold) && !judge::deeds.empty();
    if (isNew && ThisDrive().CostsStar(judge::deeds.back())) lostStarAt = time::Now();
    return time::Now() == lostStarAt ? judge::deeds.size() : 0;
}

Routine UIManager::SayIn(float seconds, Remark remark)
{
    const int before = timesHidden;
    co_await Seconds(seconds);
    if (timesHidden == before) Say(remark);
}

void UIManager::ShowRewardPenaltyNotification(int reward, const Notice& reason)
{
    if (reward <= 0)
    {
        if (penaltySound) penaltySound->Play();
        return ShowNotificationPanel(Mood::Stern, reason, false);
    }
    const auto system = LowerNotificationSystem::Instance();
    // Such as a green light, behind a lesson's praise.
    if (system && (system->isImportantNotificationShowing || notificationPanel->IsActive()))
    {
        constexpr double Stale = 3; // seconds: nobody knows any more what a praise is for
        if (system->OnNotificationShown.HasHandlers()) return;
        return system->HoldBack(this, [=, this, since = time::Now()] {
            if (time::Now() - since < Stale) ShowRewardPenaltyNotification(reward, reason);
        });
    }
    SelectedInstructorMood = Mood::Happy;
    HideBlinkersNotification();
    notificationPanel->SetActive(false);
    // A yield sign, say, and those who were let go first there: one praise names both, and what they pay together.
    constexpr double Together = 1; // seconds
    const double now = time::Now();
    if (now - std::exchange(praisedAt, now) >= Together) praised.clear(), praisedCoins = 0;
    praised.push_back(reason);
    praisedCoins += reward;
    WriteNotices();
    if (rewardPenaltyNotification) ShowAnew(*rewardPenaltyNotification);
}

void UIManager::WriteNotices()
{
    notificationTextCenter->SetText(Loud(said.notice.Words()));
    std::string reasons;
    for (const Notice& reason : praised) reasons += (reasons.empty() ? "" : "\n") + reason.Words();
    if (rewardText) rewardText->SetText(Loud(reasons));
    if (coinsRewardText)
        coinsRewardText->SetText(Loud(fmt::format("+{} {}", praisedCoins, CoinsAddedText.FormatValue())));
}

const Notice* UIManager::Told() const { return notificationPanel->IsActive() ? &said.notice : nullptr; }

// But not before one has seen that it was there. What has waited for it comes now, else what it has pushed out.
void UIManager::EndWhatIsOver()
{
    constexpr double Seen = 1.2, Stale = 4; // seconds
    if (!notificationPanel->IsActive() || said.notice.Holds()) return;
    if (time::Now() - saidAt < (said.deed > 0 ? ReadLoss : Seen)) return;
    notificationPanel->SetActive(false);
    if (const auto system = LowerNotificationSystem::Instance())
    {
        system->isImportantNotificationShowing = false;
        system->OnNotificationShown();
    }
    const bool isFresh = time::Now() - std::exchange(pushedOutAt, LongAgo) < Stale;
    if (isFresh && !notificationPanel->IsActive()) Say(Remark(pushedOut));
}

void UIManager::HideNotices()
{
    ++timesHidden;
    pushedOutAt = LongAgo;
    lostStarAt = LongAgo; // what is said next has cost none, also while the world stands still
    notificationPanel->SetActive(false);
    if (rewardPenaltyNotification) rewardPenaltyNotification->SetActive(false);
    if (const auto system = LowerNotificationSystem::Instance())
    {
        system->OnNotificationShown.Clear();
        system->isImportantNotificationShowing = false;
    }
}

void UIManager::Interrupt()
{
    if (WaitOf({.mood = Mood::Stern}) <= 0) HideNotices();
}

void UIManager::HideReward() { rewardPenaltyNotification->SetActive(false); }

void UIManager::ShowBlinkersNotification()
{
    constexpr float Time = 5; // seconds
    SelectedInstructorMood = Mood::Happy;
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
