// What follows when the player keeps or breaks a rule.
//
//     if (isSlow) judge::Reward(20, 1, Notice::Of(FollowedMessage));
//     else judge::Blame(judge::Rule::Speed, Notice::Of(ReasonMessage));
//     judge::LoseIfHealthIsGone();
//
// A broken rule costs no coins, but a star. Zones that need the driven car take it from `player_car.h`.
#pragma once

#include "core/state/economy.h"
#include "engine/core/event.h"
#include "engine/ui/sprite.h"
#include "vehicle/drive/notice.h"

#include <vector>

namespace judge
{

// What can be broken: the kinds of signs, and what is known without one. The text "Advice.Lane" tells what to do instead, and
// kinds.cpp how grave it is.
enum class Rule {
    Any, // for listeners
    People,
    Crash,
    Lights,
    NoEntry,
    WrongSide,
    Stop,
    Yield, // to other cars, with and without a sign
    Speed,
    Pavement,
    NoPassing,
    NoTurn,
    RollingBack,
    Lane,
    Blinkers,
    Headlights,
    SeatBelt,
    NoStopping,
    MinimumSpeed
};

// A grave mistake endangers others, and is told in place of a slight one that only led there.
enum class Weight { Slight, Serious, Grave };
struct Kind
{
    Rule rule;
    Weight weight;
    bool makesWay;                                      // it is none while the car makes way for a siren
    const char* sign;                                   // or an icon, beside it in the result
    int fine = KRVGameConstants::RoadSignsCoinsPenalty; // coins, beside its star
};
const Kind& KindOf(Rule rule);
int RankOf(Rule rule); // 0: the worst, which the result names first

// Coins, and points for a race; either may be 0. False: just after a broken rule or a crash there are neither these nor praise.
bool Reward(int coins, int points, const Notice& praise);

// Costs a star, outside the free drive. All that is broken within a moment is one deed: it counts once, and is said once. The
// zone is where it was broken; none: somewhere in the city. The advice is a text's key; none: that of the rule. Without a sign it is
// that of the situation, or of the rule.
void Blame(Rule rule, const Notice& reason, const Object* zone = nullptr, const char* advice = nullptr,
           Ref<engine::Sprite> sign = {});

int SpeedLimitHere(); // as on the sign that the player's car has passed; 0 off the roads

// What has cost a star.
struct Deed
{
    Rule rule;
    std::string said;         // by the instructor
    Ref<engine::Sprite> sign; // of the zone or situation in which it was done; none: the rule's own
    size_t number;            // in this drive, from 1
    int limit = 0;            // km/h, on the sign that a speeding driver has passed
    const char* advice = nullptr;
};
extern const std::vector<Deed>& deeds; // of this drive
inline Deed latest{};                  // or what was broken together with one of them
int StarsLeft(size_t mistakes);        // of the three of a lesson; whoever passes keeps one
inline bool CostsStar(const Deed& deed) { return StarsLeft(deed.number) < StarsLeft(deed.number - 1); }
extern const std::vector<Notice>& praises; // of this drive, each once
void NameFirst(const Notice& praise);      // what the lesson was about
size_t ForgetDeeds();                      // so many: a new drive begins
inline bool hasLostLevel = false;          // one of them, and no damage

// With the zone. Raised for all that is broken, so several times with the same number where that was one deed.
inline Event<const Deed&, const Object*> ruleBroken;

bool HasErred(float seconds);             // in the last ones
bool HasCrashed(float seconds);           // the same
bool HasBroken(Rule rule, float seconds); // the same
bool HasErredSince(size_t& number);       // the deed that the caller knows, which becomes the latest one
bool IsMakingWay(Rule broken);            // for a siren: then a car may leave its lane, and stop anywhere
bool IsHeldUp();                          // by a car ahead, people or a red light: he can't drive on, or not faster
bool HasHud();                            // some rules count only where the driver can be told

// Nothing was earned or broken: the instructor only speaks.
void Instruct(Mood mood, const Notice& notice);
void Warn(const Notice& notice); // sternly, about what costs nothing

// As the speedometer shows it; a tenth is forgiven.
inline bool IsTooFast(float speed, int limit) { return static_cast<int>(speed) * 10 >= limit * 11; }

void LoseIfHealthIsGone();
void LoseAtOnce(); // whatever health is left

}

namespace KRVGameConstants
{
inline int Player_noOfRulesNotFollowed() { return static_cast<int>(judge::deeds.size()); }
}
