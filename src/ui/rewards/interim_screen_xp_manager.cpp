#include "ui/rewards/interim_screen_xp_manager.h"

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "economy/experience/experience.h"
#include "engine/core/field_types.h"
#include "engine/core/scene_requests.h"
#include "engine/ui/interface.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"
#include "services/ad_helper.h"
#include "services/firebase_helper.h"
#include "ui/rewards/chapter_rewards.h"

SCENE_FIELDS(InterimScreenXPManager, bar, XPPanel, BonusPanel, XPLevelText, nextTitle, BonusCoinsText, purse, newCar,
             closed, left)
SCENE_NEEDS(InterimScreenXPManager, bar, XPPanel, BonusPanel, XPLevelText, nextTitle, BonusCoinsText, purse, newCar)
SCENE_OPERATIONS(InterimScreenXPManager, StartXPAnim, ShowNewLevel, GiveBonus, CloseXpPanel, GoOn)
SCENE_FIELDS(StartXPAnim)
SCENE_OPERATIONS(StartXPAnim, StartXPAnimation)

using namespace KRVGameConstants;

namespace
{
Stored<int> toldLevel{"currentXPValue", 0}; // the last one that the player was told of, from 0
}

void InterimScreenXPManager::ShowNewLevel() { StartRoutine(TellOnceSeen()); }

// Not over a crate that was opened meanwhile, or an advert. Whoever has left hears it on the next result.
Routine InterimScreenXPManager::TellOnceSeen()
{
    co_await Until([this] { return scenes::Next().empty() && ui::FreePointOf(bar->Owner()).has_value(); });
    Tell();
}

void InterimScreenXPManager::Tell()
{
    const int level = experience::LevelAt(experience::Now());
    if (level <= toldLevel + 1) return closed();
    Amount bonus{PriceOptions::COINS};
    {
        const preferences::Together reached;
        toldLevel = level - 1;
        bonus.count = experience::TakeBonus();
        PayOut(bonus);
        CarDynamicData::UnlockByExperience();
        levels::CheckForChapterUnlock();
    }
    drive::EarnedLevelBonus(bonus.count);
    KRVAdHelper::ToggleBanner(false);
    XPLevelText->SetText(level);
    nextTitle->SetText(NextSkillLevel());
    BonusPanel->SetActive(bonus.count > 0);
    XPPanel->SetActive(true);
    purse->Await(bonus);
    BonusCoinsText->RollTo(bonus.count);
    AnalyticsEvent("xp_levelup_screen")
        .With("content_name", ChapterPlayed())
        .With("chapter_played", ChapterPlayed())
        .With("level", LastPlayedLevelNo.Get())
        .With("xp_count", level)
        .With("coins_collected", std::to_string(bonus.count))
        .Send();
    StartRoutine(CollectByItself());
}

// There is nothing to decide, and other windows come before the next lesson.
Routine InterimScreenXPManager::CollectByItself()
{
    co_await RealSeconds(3); // to read it
    if (XPPanel->IsActive() && !collecting.IsRunning()) GiveBonus();
}

// It is paid already. A second tap need not wait for the coins.
void InterimScreenXPManager::GiveBonus()
{
    if (!BonusPanel->IsActive() || collecting.IsRunning()) return CloseXpPanel();
    purse->Collect(PriceOptions::COINS, BonusCoinsText->Owner());
    collecting = StartRoutine(CollectAndClose());
}

Routine InterimScreenXPManager::CollectAndClose()
{
    co_await RealSeconds(2);
    CloseXpPanel();
}

void InterimScreenXPManager::CloseXpPanel()
{
    collecting.Stop();
    XPPanel->SetActive(false);
    // Which comes back here when it is closed.
    if (const std::string car = CarDynamicData::TakeUntold(); !car.empty()) return newCar->ShowCar(car, "xp");
    KRVAdHelper::ToggleBanner(true);
    closed();
}

void InterimScreenXPManager::GoOn()
{
    const bool isNewLevel = experience::LevelAt(experience::Now()) > toldLevel + 1;
    isNewLevel || ShowChapterRewardPopup::IsAnyDue() ? bar->Finish() : left();
}

void StartXPAnim::StartXPAnimation()
{
    if (const auto experience = InterimScreenXPManager::Instance()) experience->StartXPAnim();
}
