// What follows when the player keeps or breaks a rule, in steps: each zone takes those that it needs, in its own order.
//
//     judge::CountBrokenRule(*this);
//     judge::Say(0, Notice::Of(ReasonMessage));
//     judge::LoseIfHealthIsGone();
//
// A broken rule costs no coins, but stars: the level counts it. Zones that need the driven car take it from `player_car.h`.
#pragma once

#include "vehicle/drive/notice.h"

namespace judge
{

void PayCoins(int coins);   // into the wallet
void PayPoints(int points); // of the race, with the text that rises from the road
void CountEarned(int coins);

// Costs stars. Lessons hear of it, and those of blinkers of what only ruleBroken tells.
void CountBrokenRule(const Component& zone);
inline Event<const Component&> ruleBroken;
bool HasHud(); // some rules count only where the driver can be told

// Above 0 the instructor is happy and names the coins; else he is stern.
void Say(int coins, const Notice& notice);
// Nothing was earned or broken: the instructor only speaks.
enum class Mood { Happy, Stern };
void Instruct(Mood mood, const Notice& notice);

// In the free drive most rules only warn.
bool IsFreeDrive();

void LoseIfHealthIsGone();
void TakeAllHealth(); // for what ends a level at once; the test above then ends it

}
