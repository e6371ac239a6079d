#include "rules/zones/judge.h"

#include "city/road_graph.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/game_constants.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/currency.h"
#include "economy/score_manager.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "rules/collectible_text.h"
#include "rules/player_car.h"
#include "rules/scenery/on_the_way.h"
#include "rules/zones/city_rules.h"
#include "rules/zones/speed_limits.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/driving/custom_player_controller.h"

namespace judge
{

namespace
{

constexpr double LongAgo = -1000;
double lastMistake = LongAgo; // seconds
std::map<Rule, double> brokenAt;
std::vector<Deed> done;
std::vector<Notice> praised;

double SinceCrash()
{
    const Object* car = PlayerCar();
    const auto* body = car ? car->Get<CustomPlayerController>() : nullptr;
    return time::Now() - (body ? body->crashedAt : LongAgo);
}

// That of the zone, else of the street; 0 off the roads.
int SpeedLimitAt(const Object* zone)
{
    if (const auto* sign = zone ? zone->GetInParents<SpeedCollider>() : nullptr) return sign->speed;
    const auto* roads = city::RoadGraph::Current();
    const Object* car = PlayerCar();
    const city::LanePlace place =
        roads && car ? roads->NearestLane(car->Position(), car->Forward()) : city::LanePlace();
    if (!place) return 0;
    const city::Lane& lane = roads->lanes[place.lane];
    const bool isInJunction = lane.junction != city::None && !lane.before.empty(); // where the street's limit goes on
    return static_cast<int>(isInJunction ? roads->lanes[lane.before.front()].speedLimit : lane.speedLimit);
}

// What a mistake costs beside its star: no coins, so far.
void Fine(Rule rule)
{
    ++GameConstants::signaldemage;
    const int coins = KindOf(rule).fine;
    if (coins == 0) return;
    ScoreManager::UpdateCoinBalance(-coins);
    drive::Fined(coins);
}

BEFORE_FIRST_SCENE([] { ForgetDeeds(); })

}

const std::vector<Deed>& deeds = done;
const std::vector<Notice>& praises = praised;

int SpeedLimitHere()
{
    if (const Object* car = PlayerCar())
        if (const int own = OwnLimit::Here(*car); own > 0) return own;
    const Ref<SpeedJudge>& zone = SpeedJudge::current;
    return SpeedLimitAt(zone && zone->IsEnabled() && zone->Owner().IsActive() ? &zone->Owner() : nullptr);
}

size_t ForgetDeeds()
{
    hasLostLevel = false;
    lastMistake = LongAgo;
    brokenAt.clear();
    praised.clear();
    return std::exchange(done, {}).size();
}

int StarsLeft(size_t mistakes) { return mistakes < 2 ? 3 - static_cast<int>(mistakes) : 1; }

bool HasErred(float seconds) { return time::Now() - lastMistake < seconds || HasCrashed(seconds); }

bool HasBroken(Rule rule, float seconds)
{
    const auto last = brokenAt.find(rule);
    return last != brokenAt.end() && time::Now() - last->second < seconds;
}

bool HasCrashed(float seconds) { return SinceCrash() < seconds; }

bool HasErredSince(size_t& number) { return std::exchange(number, done.size()) != done.size(); }

bool Reward(int coins, int points, const Notice& praise)
{
    constexpr float Sulks = 4; // seconds
    if (HasErred(Sulks)) return false;
    PayOut({PriceOptions::COINS, coins});
    KRVGameConstants::earnedOnRoad += coins;
    if (points > 0)
    {
        if (const auto text = CollectibleText::Instance()) text->PlayPointAnimation(points);
        ScoreManager::UpdatePlayerPointsBalance(points);
    }
    if (praise.message.empty()) return true;
    if (std::ranges::find(praised, praise.message, &Notice::message) == praised.end()) praised.push_back(praise);
    if (coins == 0)
        Instruct(Mood::Happy, praise);
    else if (const auto hud = DrivingHud::Instance())
        hud->ShowRewardPenaltyNotification(coins, praise);
    return true;
}

void Blame(Rule rule, const Notice& reason, const Object* zone, const char* advice, Ref<engine::Sprite> sign)
{
    if (const auto level = LevelController::Instance(); (level && !level->IsUndecided()) || IsMakingWay(rule)) return;
    constexpr double SameDeed = 1.5; // seconds
    const double now = time::Now();
    const bool isNew = now - std::exchange(lastMistake, now) > SameDeed;
    brokenAt[rule] = now;
    const auto* situation = zone ? zone->GetInParents<OwnSign>() : nullptr;
    if (!sign && situation) sign = situation->sign;
    const bool costsStar = isNew && !drive::IsFree();
    const bool isGraver =
        KindOf(rule).weight == Weight::Grave && !done.empty() && KindOf(done.back().rule).weight == Weight::Slight;
    const bool tellsMore = !isNew && !done.empty() && !done.back().sign && (sign || situation || isGraver);
    const Deed deed{rule,
                    reason.Words(),
                    sign,
                    done.size() + costsStar,
                    rule != Rule::Speed ? 0
                    : zone              ? SpeedLimitAt(zone)
                                        : SpeedLimitHere(),
                    advice};
    if (costsStar)
        done.push_back(deed);
    else if (tellsMore)
        done.back() = deed; // than the rule that was broken on the way into it
    latest = deed;
    if (isNew) Fine(rule);
    ruleBroken(deed, zone);
    if (isNew || tellsMore) Warn(reason.About(deed.number));
}

void NameFirst(const Notice& praise)
{
    std::erase_if(praised, [&](const Notice& one) { return one.text.Data == praise.text.Data; });
    praised.insert(praised.begin(), praise);
}

bool IsMakingWay(Rule broken)
{
    const Object* car = KindOf(broken).makesWay ? PlayerCar() : nullptr;
    return car && CityDrivers::Get().HasSirenNear(car->Position());
}

bool IsHeldUp()
{
    constexpr float Near = 30, Follows = 3; // metres, seconds: whoever is fast keeps farther away
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    const traffic::Guest* player = drivers ? drivers->Player() : nullptr;
    if (!player || !player->place) return false;
    if (player->stood > 0) return player->idle == 0;
    const float sight = std::max(Near, player->speed * Follows);
    const auto isAhead = [&](int lane, float at) {
        return lane == player->place.lane && at > player->place.distance && at < player->place.distance + sight;
    };
    return std::ranges::any_of(drivers->cars, [&](const auto& car) { return isAhead(car.lane, car.at); }) ||
           std::ranges::any_of(drivers->guests, [&](const traffic::Guest& guest) {
               return guest.isThing && isAhead(guest.place.lane, guest.place.distance);
           });
}

bool HasHud() { return DrivingHud::Instance(); }

void Warn(const Notice& notice)
{
    if (const auto hud = DrivingHud::Instance()) hud->ShowRewardPenaltyNotification(0, notice);
}

void Instruct(Mood mood, const Notice& notice)
{
    if (const auto hud = DrivingHud::Instance()) hud->ShowNotificationPanel(mood, notice);
}

void LoseIfHealthIsGone()
{
    if (const auto hud = DrivingHud::Instance()) hud->UpdateDamage();
    const auto level = LevelController::Instance();
    if (level && level->IsUndecided() && level->currentDamage <= 0 && !GameConstants::isReviveOn)
        level->currentGameState = AllGameStates::GAMELOSE;
}

void LoseAtOnce()
{
    hasLostLevel = true; // the result tells the rule, and nothing has to be repaired
    if (const auto level = LevelController::Instance()) level->currentDamage = 0;
    LoseIfHealthIsGone();
}

}
