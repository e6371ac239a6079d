// How a lesson goes, and what a win is worth: stars by the rules that were kept, coins by the stars.

#include "core/services/date_master.h"
#include "core/state/city_level.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/game_constants.h"
#include "core/state/level_tables.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/currency.h"
#include "economy/experience/experience.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/game/game_manager.h"
#include "framework/items/game_helper.h"
#include "framework/items/level_manager.h"
#include "framework/items/player.h"
#include "levels/level_data_manager.h"
#include "play/kinds/drive_kind.h"
#include "play/kinds/mistake.h"
#include "play/level/game_play_manager.h"
#include "services/firebase_helper.h"
#include "services/game_services_helper.h"
#include "vehicle/characters/ps_character_animation_settings.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;

DriveKind::DriveKind() : atGoal(AllGameStates::GAMEWIN) {}

// ---- On the way

void DriveKind::Describe(AnalyticsEvent& begins) const { begins.With("level", LastPlayedLevelNo.Get()); }

void DriveKind::Introduced(GamePlayManager& level) { level.StartLevel(); }

const char* DriveKind::Help(GamePlayManager& level) { return level.IsAstray() ? "Rules.Astray" : nullptr; }

bool DriveKind::CostsStar(const judge::Deed& deed) const { return judge::CostsStar(deed); }

void DriveKind::Pause(UIManager&)
{
    LevelController::Instance()->myCar->CarAccelForward(0);
    if (const auto run = LevelManager::Instance()) run->PauseLevel();
}

void DriveKind::PlayerLooks(bool isHere)
{
    if (isHere || driveResult.isWatchReviveVideo) return;
    const auto run = LevelManager::Instance();
    const bool isDriven = LevelController::Instance()->currentGameState == AllGameStates::INGAME;
    if (run && isDriven && framework::DialogManager::Count() == 0 && time::Scale() > 0) run->PauseLevel();
}

// ---- Its end

const char* DriveKind::AsksBeforeLeaving() const { return "PauseWindow.Lesson"; }
bool DriveKind::LeadsOn() const { return levels::Next(); }

std::pair<int, int> DriveKind::Earned() const
{
    return {driveResult.totallevelCoinsEarnedAfterAllBonus, driveResult.BluePrintsEarned};
}

// Each once. Those that have cost stars come first; the rest found only the last one, which always stays.
std::vector<Mistake> DriveKind::Mistakes(size_t most) const
{
    std::vector<Mistake> worst;
    for (const judge::Deed& deed : judge::deeds) LineOf(worst, deed).cost += judge::CostsStar(deed);
    std::ranges::stable_sort(worst, {},
                             [](const Mistake& one) { return std::pair(one.cost == 0, judge::RankOf(one.deed.rule)); });
    worst.resize(std::min(worst.size(), most));
    return worst;
}

std::string DriveKind::Price(int cost) const { return fmt::format("−{} <sprite=UI/Icons/Star>", cost); }

void DriveKind::Wreck(GamePlayManager& level) { level.AskToGoOn(); }

namespace
{

void PayForStars()
{
    constexpr int WinsForVipCrate = 10;
    const int number = CurrentLevelNumber();
    framework::Level* level = LevelManager::Level();
    if (!level || !LevelTable<int>(chapterMode, "_star_1").Has(number)) return;

    const bool isFirstWin = level->StarsWonCount() == 0;
    if (isFirstWin) drive::WonFirst();
    const bool isBetter = !level->IsStarWon(driveResult.currentStarCount);
    if (isBetter)
    {
        const int gain = driveResult.currentStarCount - level->StarsWonCount();
        for (int star = 1; star <= driveResult.currentStarCount; ++star) level->StarWon(star, true);
        CollectedStars = CollectedStars + gain;
        PreviousStarCount_old = PreviousStarCount_old + gain;
        if (Counter* stars = SelectedOf<Player>()->GetCounter("Stars")) stars->Increase(gain);
    }
    if (isBetter || (driveResult.currentStarCount == 3 && levels::HasAllStars())) // else nothing would count any more
    {
        LevelsWon = LevelsWon + 1;
        if (LevelsWon == WinsForVipCrate && VIP_rewardsCount < 1) VIP_rewardsCount = VIP_rewardsCount + 1;
    }
    level->UpdatePreferences();

    const std::array<int, 3> scores{Star_one_score, Star_two_score, Star_three_score};
    const float multiplier = LevelTable<float>(chapterMode, "_multiplier").Of(number, 1);
    const bool paysBonus = level->isBonusLevel && isFirstWin && multiplier > 0; // the whole of it has been promised
    const float bonus = paysBonus ? static_cast<float>(level->CoinTarget) / multiplier : 0;
    drive::EarnedCoins(scores[driveResult.currentStarCount - 1], static_cast<int>(std::nearbyint(bonus)), multiplier);
    PayOut({PriceOptions::COINS, driveResult.ExtraEarnings});
    experience::Gained(driveResult.currentStarCount);
    CoinsEarned = CoinsEarned + driveResult.rewardedCoinsEarned;
    KRVFirebaseHelper::UserProperty("total_coins_earned", std::to_string(CoinsEarned));
    SelectedOf<Player>()->UpdatePreferences();
}

// Those to which the career has come, also by losses.
void UnlockDifficulties()
{
    for (int i = 1; i <= static_cast<int>(CAMPUSDIFFICULTY::EXPERT); ++i)
    {
        const auto difficulty = static_cast<CAMPUSDIFFICULTY>(i);
        if (IsDifficultyUnlocked(difficulty) || levels::LessonsBefore(difficulty) > 0) continue;
        IsDifficultyUnlocked(difficulty) = true;
        const bool isKnown = neighbours.LevelsOfDifficulty(difficulty).won > 1; // in a save of an older version
        if (!isKnown) drive::Opened(fmt::format("Difficulty{}", i));
    }
    HandleAchievementUnlockingForDifficulty();
}

// A click, the accelerator, or what leads on from other screens.
bool WantsToGoOn()
{
    constexpr const char* Keys[] = {"Return", "Space", "Escape", "Up", "W"};
    return std::ranges::any_of(Keys, input::WasKeyPressed) ||
           std::ranges::count(input::Touches(), input::Phase::Began, &input::Touch::phase) > 0;
}

// The player sees how the car stands, and reads the praise for it. Passengers get out first, unless he presses something.
Routine LeaveWon(const GamePlayManager& level)
{
    constexpr float Moment = 1.2f; // seconds
    co_await Seconds(Moment);
    co_await Until([&level] {
        const auto& goal = level.currentParkingspot;
        const auto* people = goal ? goal->Get<PSCharacterAnimationSettings>() : nullptr;
        return !people || !people->isLettingOut || WantsToGoOn();
    });
    scenes::Load(levels::EndOr(SceneName::INTERIMSCREEN));
}

}

void DriveKind::Win(GamePlayManager& level)
{
    const preferences::Together result;
    level.CloseDrive();
    level.PraiseAtEnd();
    LevelController::gameOver = true;
    drive::Ended(true);

    const int stars = judge::StarsLeft(judge::deeds.size());
    drive::FollowedRules(std::max(level.totalNoOfRules - Player_noOfRulesNotFollowed(), 0));
    drive::Rated(stars, XPMultiplier * static_cast<float>(stars));
    if (const auto date = DateMaster::Instance())
        SetRateUs_StarCountForDay(date->returnDays(), GetRateUs_StarCountForDay(date->returnDays()) + 1);
    totalStarCount = totalStarCount + stars;
    PayForStars();
    GameHelper::ProcessCurrentLevelComplete();
    LevelController::levelWon();
    if (isLesson) UnlockDifficulties();
    if (const auto* last = levels::LastOf(GameMode::Extreme); last && last == LevelManager::Level())
        GameServicesHelper::UnlockAchievements(ACH_Extreme);
    level.StartRoutine(LeaveWon(level));
}
