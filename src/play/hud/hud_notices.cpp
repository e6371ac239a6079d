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

std::string Loud(std::string_view text) { return text::ToUpper(text, GlobalLocalisation::LanguageCode()); }

}

void UIManager::ShowNotificationPanel(Mood mood, const Notice& notice)
{
    if (notice.message.empty()) return;
    if (!notice.messageEnglish.empty())
        KRVFirebaseEventsManager::NoticeEvent().With("popup_shown_text", notice.messageEnglish).Send();
    // Whoever passes keeps one, so the third mistake takes none.
    const bool costsStar = notice.deed > 0 && ThisDrive().CostsStar(judge::deeds[notice.deed - 1]);
    Say({mood, notice.About(costsStar ? notice.deed : 0)});
}

void UIManager::ShowRewardPenaltyNotification(int reward, const Notice& reason)
{
    if (reward > 0)
        return Say({.mood = Mood::Happy, .notice = reason, .panel = Speech::Panel::Reward, .coins = reward});
    if (penaltySound) penaltySound->Play();
    ShowNotificationPanel(Mood::Stern, reason);
}

void UIManager::ShowBlinkersNotification(const Notice& hint)
{
    Say({.mood = Mood::Happy, .notice = hint, .panel = Speech::Panel::Blinkers});
}

Speech& UIManager::Instructor() const
{
    auto* system = Get<LowerNotificationSystem>();
    return (system ? *system : Owner().Add<LowerNotificationSystem>()).speech;
}

void UIManager::Say(const Speech::Remark& remark)
{
    Instructor().Say(remark, time::Now());
    ShowSaid();
}

// Each sentence from the beginning of its panel's animation, also where that one shows already.
void UIManager::ShowSaid()
{
    Speech& instructor = Instructor();
    const Speech::Remark* said = instructor.At(time::Now());
    if (said && instructor.Count() == shown) return;
    for (const Speech::Panel panel : {Speech::Panel::Notice, Speech::Panel::Reward, Speech::Panel::Blinkers})
        if (Object* other = PanelOf(panel)) other->SetActive(false);
    if (!said) return;
    shown = instructor.Count();
    WriteSaid();
    lostStar->SetActive(said->notice.deed > 0);
    SelectedInstructorMood = said->mood; // for the portrait
    if (Object* panel = PanelOf(said->panel)) panel->SetActive(true);
}

void UIManager::WriteSaid()
{
    const Speech::Remark* said = Instructor().Said();
    if (!said) return;
    const auto& text = said->coins > 0 ? rewardText : notificationTextCenter;
    if (text) text->SetText(Loud(said->Words()));
    if (coinsRewardText)
        coinsRewardText->SetText(Loud(fmt::format("+{} {}", said->coins, CoinsAddedText.FormatValue())));
}

Object* UIManager::PanelOf(Speech::Panel panel) const
{
    switch (panel)
    {
    case Speech::Panel::Reward: return rewardPenaltyNotification;
    case Speech::Panel::Blinkers: return Layout().blinkersNotificationPanel;
    default: return notificationPanel;
    }
}

const Notice* UIManager::Told() const
{
    const Speech::Remark* said = Instructor().Said();
    return said && said->panel == Speech::Panel::Notice ? &said->notice : nullptr;
}

void UIManager::HideNotices()
{
    Instructor().Forget();
    ShowSaid();
}

void UIManager::End(Speech::Panel panel)
{
    if (const auto* said = Instructor().Said(); said && said->panel == panel) Instructor().End();
}

void UIManager::HideReward() { End(Speech::Panel::Reward); }
void UIManager::HideBlinkersNotification() { End(Speech::Panel::Blinkers); }

// To what the player does now.
void UIManager::GiveWay()
{
    Instructor().SetImportant(false);
    HideReward();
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
    if (!IsInFirstDriveTutorial()) return;
    HideTutorial();
    AnalyticsEvent("ftue").With("first_time_tutorial_screen", "shown").Send();
    KRVFirebaseHelper::LogFireBaseEvent("first_time_tutorial_screen");
}

bool UIManager::IsInFirstDriveTutorial() const
{
    const Object* panel = Layout().tutorialPanel;
    return panel && panel->IsActive();
}

void UIManager::PlayAnimCoin()
{
    if (const auto text = CollectibleText::Instance()) text->PlayCoinAnimation();
}

void UIManager::PlayAnimBP()
{
    if (const auto text = CollectibleText::Instance()) text->playBPAnimation();
}
