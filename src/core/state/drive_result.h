// What the last drive has brought. All may read it; it changes only by what is reported here.
//
//     drive::LostBy(Loss::Train);
//     if (driveResult.gameOverByTrains) ...
//
// Broken rules are in judge::deeds.
#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <vector>

namespace KRVGameConstants
{

struct DriveResult
{
    bool Level_win_lose = false; // it is won
    bool isFirstWin = false;     // of this lesson
    int currentStarCount = 0;
    int PlayerRulesFollowed = 0, AIRulesFollowed = 0;
    std::chrono::system_clock::duration PlayerFinishTime{}, AIFinishTime{}; // of a race, since its start
    bool isDecidedByTime = false;                                           // both had as many points
    int playerCarPoints = 0, AICarPoints = 0;                               // of a race, for cars without dents

    bool losebyTime = false, gameOverByPedestrian = false, gameOverByTrains = false, gameOverByDamage = false,
         gameOverByBrakefailRunway = false;
    int dents = 0;              // of the player's car, also those that a video has repaired
    const char* flaw = nullptr; // the key of what has cost no star, but isn't perfect
    int reviveVideoWatched = 0;
    bool isWatchReviveVideo = false; // the game stays quiet behind it

    int rewardedCoinsEarned = 0, bonusCoinsEarned = 0, ExtraEarnings = 0, MultiPlayerEarnedCoins = 0,
        BluePrintsEarned = 0, carParts = 0;
    std::optional<int> purseBefore;             // as the drive began
    bool goesOn = false;                        // after a visit to the garage
    int paidOnTheWay = 0;                       // tolls, and whatever else the drive has cost
    int totallevelCoinsDeducted = 0;            // for broken rules
    int totallevelCoinsEarnedAfterAllBonus = 0; // as the last screen shows them

    float XPEarned = 0;
    int XPLevelBonus = 0;
    std::vector<std::string> opened; // the keys of what it has opened: "Difficulty1", "W2.Name"
};
extern const DriveResult& driveResult;
int totallevelCoinsEarned();

}

enum class Loss { Time, Pedestrian, Train, Damage, Runway };

namespace drive
{

void Begin(std::optional<int> purse = {}); // nothing of the last one counts, unless that one goes on
void GoOn(int purse);                      // after a visit to the garage, as if the drive had begun with that purse

// ---- On the way

void PlayerArrived(); // of a race: now
void RivalArrived();
void RivalFollowedRule();
void FoundBluePrint();
void FoundCarPart();
void Paid(int coins);
void Bought(int coins); // in a shop, as one may after a wreck: the drive hasn't cost it
void Fined(int coins);
void Dented();
void HasFlaw(const char* advice); // its text's key
void LostBy(Loss reason);
void ShowsReviveVideo(bool isShown);
void WatchedReviveVideo();
void Revived(); // what had ended the drive no longer counts

// ---- Its end

void Ended(bool isWon, bool isDecidedByTime = false);
void WonFirst(); // this lesson was never won before
void RacedCars(int playerPoints, int opponentPoints);
void Rated(int stars, float experience = 0);
void FollowedRules(int rules);
void Opened(std::string key);
void EarnedCoins(int forStars, int bonus, float multiplier);
void EarnedPrize(int coins); // of a race
void EarnedLevelBonus(int coins);
void EarnedInAll(int coins);

}
