#include "core/state/drive_result.h"

#include "core/state/run.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"

namespace
{
KRVGameConstants::DriveResult result;
BEFORE_FIRST_SCENE([] { drive::Begin(); })

std::chrono::system_clock::duration SinceStart()
{
    const std::chrono::duration<double> driven(time::Now() - KRVGameConstants::levelStartTime);
    return std::chrono::duration_cast<std::chrono::system_clock::duration>(driven);
}
}

const KRVGameConstants::DriveResult& KRVGameConstants::driveResult = result;
int KRVGameConstants::totallevelCoinsEarned() { return result.rewardedCoinsEarned + result.bonusCoinsEarned; }

void drive::Begin(std::optional<int> purse)
{
    const KRVGameConstants::DriveResult before = std::exchange(result, {.purseBefore = purse});
    if (!before.goesOn) return;
    result.purseBefore = before.purseBefore;
    result.paidOnTheWay = before.paidOnTheWay;
    result.BluePrintsEarned = before.BluePrintsEarned;
    result.carParts = before.carParts;
}

void drive::GoOn(int purse)
{
    result.purseBefore = purse;
    result.goesOn = true;
}

// ---- On the way

void drive::PlayerArrived() { result.PlayerFinishTime = SinceStart(); }
void drive::RivalArrived() { result.AIFinishTime = SinceStart(); }
void drive::RivalFollowedRule() { ++result.AIRulesFollowed; }
void drive::FoundBluePrint() { ++result.BluePrintsEarned; }
void drive::FoundCarPart() { ++result.carParts; }
void drive::Dented() { ++result.dents; }
void drive::HasFlaw(const char* advice) { result.flaw = advice; }
void drive::Paid(int coins) { result.paidOnTheWay += coins; }
void drive::Bought(int coins)
{
    if (result.purseBefore) *result.purseBefore -= coins;
}

void drive::Fined(int coins)
{
    Paid(coins);
    result.totallevelCoinsDeducted += coins;
}

void drive::LostBy(Loss reason)
{
    switch (reason)
    {
    case Loss::Time: result.losebyTime = true; break;
    case Loss::Pedestrian: result.gameOverByPedestrian = true; break;
    case Loss::Train: result.gameOverByTrains = true; break;
    case Loss::Damage: result.gameOverByDamage = true; break;
    case Loss::Runway: result.gameOverByBrakefailRunway = true; break;
    }
}

void drive::ShowsReviveVideo(bool isShown) { result.isWatchReviveVideo = isShown; }

void drive::WatchedReviveVideo()
{
    result.isWatchReviveVideo = false;
    ++result.reviveVideoWatched;
}

void drive::Revived()
{
    result.gameOverByPedestrian = result.gameOverByTrains = result.gameOverByDamage = result.gameOverByBrakefailRunway =
        false;
}

// ---- Its end

void drive::Ended(bool isWon, bool isDecidedByTime)
{
    result.Level_win_lose = isWon;
    result.isDecidedByTime = isDecidedByTime;
}

void drive::WonFirst() { result.isFirstWin = true; }

void drive::RacedCars(int playerPoints, int opponentPoints)
{
    result.playerCarPoints = playerPoints;
    result.AICarPoints = opponentPoints;
}

void drive::Rated(int stars, float experience)
{
    result.currentStarCount = stars;
    result.XPEarned = experience;
}

void drive::FollowedRules(int rules) { result.PlayerRulesFollowed = rules; }
void drive::Opened(std::string key) { result.opened.push_back(std::move(key)); }

void drive::EarnedCoins(int forStars, int bonus, float multiplier)
{
    result.rewardedCoinsEarned = forStars;
    result.bonusCoinsEarned = bonus;
    result.ExtraEarnings =
        static_cast<int>(std::nearbyint(multiplier * static_cast<float>(KRVGameConstants::totallevelCoinsEarned())));
}

void drive::EarnedPrize(int coins) { result.MultiPlayerEarnedCoins = coins; }
void drive::EarnedLevelBonus(int coins) { result.XPLevelBonus = coins; }
void drive::EarnedInAll(int coins) { result.totallevelCoinsEarnedAfterAllBonus = coins; }
