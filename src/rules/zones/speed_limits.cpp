#include "rules/zones/speed_limits.h"

#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "vehicle/drive/speed.h"

SCENE_FIELDS(SpeedJudge)
SCENE_FIELDS(SpeedLimits, speedLimit, isSchoolSpeedLimit, reason, schoolLimitText)
SCENE_FIELDS(MinMaxSpeedLimit, minSpeedLimit, maxSpeedLimit, isDontBlockRoad, reason, blockreason)
SCENE_FIELDS(MinSpeedLimit, speedLimit, slowTraffic, isDontBlockRoad, reason, SlowTrafficreason, Blockreason)
SCENE_FIELDS(MultipleSpeedLimit, speedLimit, reason)
SCENE_FIELDS(BridgeSpeedLimit, speedLimit, isSpeedMaintained, ReasonMessage, FollowedReasonMessage, WarningMessage,
             OnBreakingLimit)
SCENE_FIELDS(SpeedCollider, speed, picture, sign, SpeedColliders)
SCENE_NEEDS(SpeedCollider, SpeedColliders)

namespace
{
constexpr float Always = TimeToBrake::Endless;

// Only the common one begins right behind its sign.
// clang-format off
//                            factor  late   most    each visit  silent in free drive  only with HUD  may end level
constexpr SpeedRule Common   {1.3f,   1.5f,  Always, true,       true,                 false,         true};
constexpr SpeedRule Band     {2,      0,     1.2f,   true,       false,                true,          true};
constexpr SpeedRule Minimum  {1.3f,   0,     1.2f,   true,       false,                true,          true};
constexpr SpeedRule OneVisit {1.3f,   0,     1.2f,   false,      false,                true,          false};
constexpr SpeedRule Bridge   {1,      0,     1.2f,   false,      false,                true,          false};
// clang-format on
}

SpeedLimits::SpeedLimits() : SpeedJudge(Common) {}
MinMaxSpeedLimit::MinMaxSpeedLimit() : SpeedJudge(Band) {}
MinSpeedLimit::MinSpeedLimit() : SpeedJudge(Minimum) {}
MultipleSpeedLimit::MultipleSpeedLimit() : SpeedJudge(OneVisit) {}
BridgeSpeedLimit::BridgeSpeedLimit() : SpeedJudge(Bridge) {}

bool TimeToBrake::IsOver(float speed, float late, float most)
{
    constexpr float Brakes = 1.5f; // metres per second squared, at least
    const bool brakes = std::exchange(before, speed) - speed > Brakes * ShownSpeed(1) * time::Delta();
    passed += time::Delta();
    if (!brakes) rolled += time::Delta();
    return rolled > late || passed > most;
}

int SpeedJudge::Most(int sign) const
{
    return static_cast<int>(std::ceil(static_cast<float>(sign * 11) * rule.factor / 10));
}
int SpeedJudge::Least(int sign) const { return static_cast<int>(static_cast<float>(sign * 9) * rule.factor / 10); }

void SpeedJudge::OnTriggerStay(Collider& other)
{
    if (!IsPlayerCar(other) || !LevelController::Instance()) return;
    const float shown = CarOf(other)->speed, speed = shown * rule.factor;
    const Limits allowed = Allowed();
    if (allowed.most != INT_MAX) current = *this;
    if (speed < static_cast<float>(allowed.least) && (allowed.isForAll || !judge::IsHeldUp()))
        Punish(judge::Rule::MinimumSpeed);
    if (speed <= static_cast<float>(allowed.most))
        toBrake = {};
    else if (StaysTooFast(shown))
        Punish(judge::Rule::Speed);
}

bool SpeedJudge::StaysTooFast(float shown)
{
    const LocalisableText* warning = Warning();
    if (!warning) return toBrake.IsOver(shown, rule.late, rule.most);
    const bool isOver = toBrake.IsOver(shown, Common.late);
    if (!damageReceived && !std::exchange(hasWarned, true))
        judge::Warn(Notice::Of(*warning).While(this, [this] { return toBrake.HasBegun(); }));
    return isOver;
}

void SpeedJudge::OnTriggerExit(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    toBrake = {};
    if (rule.judgesEachVisit) damageReceived = false;
    if (current.Get() == this) current = {};
}

void SpeedJudge::Punish(judge::Rule broken)
{
    if (std::exchange(damageReceived, true)) return;
    OnBreakingLimit();
    const bool isSilent = rule.isSilentInFreeDrive && drive::IsFree();
    if (!isSilent && (judge::HasHud() || !rule.countsOnlyWithHud)) judge::Blame(broken, Reason(), &Owner());
    if (rule.mayEndLevel) judge::LoseIfHealthIsGone();
}

Notice MinSpeedLimit::Reason() const
{
    return Notice::Of(slowTraffic ? SlowTrafficreason : isDontBlockRoad ? Blockreason : reason);
}

void BridgeSpeedLimit::OnTriggerExit(Collider& other)
{
    SpeedJudge::OnTriggerExit(other);
    if (!IsPlayerCar(other) || damageReceived) return;
    if (!isSpeedMaintained) return Punish(judge::Rule::Speed);
    if (!ComesForward(Owner())) return; // he comes again
    damageReceived = true;
    judge::Reward(0, KRVGameConstants::RoadSignsPoints, Notice::InCapitals(FollowedReasonMessage));
}

void SpeedCollider::OnCreate()
{
    SpeedColliders->Obey(speed);
    if (sign) sign->part = picture + std::to_string(speed);
}
