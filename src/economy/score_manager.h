// The wallet: the player's coins, blueprints and keys, and the points of the race that is being driven.
//
// Every change is stored before the call returns. To spend, update with a negative change. A balance never
// falls below 0: before spending, look whether there is enough.
#pragma once

namespace ScoreManager
{

void ShowBalances(); // the player's counters, which screens read, take over what is stored

int GetCoinBalance();
void SetCoinBalance(int value);
void UpdateCoinBalance(int change);

int GetBluePrintsBalance();
void SetBluePrintsBalance(int value);
void UpdateBluePrintBalance(int change); // 20 of them earn an achievement

int GetKeysBalance();
void SetKeysBalance(int value);
void UpdateKeysBalance(int change);

int GetAIPointsBalance(); // the opponent's
void SetAIPointsBalance(int value);
void UpdateAIPointsBalance(int change);

int GetPlayerPointsBalance();
void SetPlayerPointsBalance(int value);
void UpdatePlayerPointsBalance(int change);

}
