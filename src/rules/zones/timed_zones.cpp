#include "rules/zones/timed_zones.h"

#include "core/state/settings.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(TimedZone, waitTime)
SCENE_FIELDS(NoZoneTrigger, reason, costsStar)
SCENE_FIELDS(LoadingZone, reason, costsStar, TimerPanel, timeRemaining, timeRingFill)
SCENE_NEEDS(LoadingZone, TimerPanel, timeRemaining, timeRingFill)
SCENE_OPERATIONS(LoadingZone, StartTimer)
SCENE_FIELDS(EmergencySignal, Reason, costsStar, OnBreakingSignal)

void TimedZone::OnFrame()
{
    if (startTimer && MayLeave()) timer += time::Delta();
}

void TimedZone::OnTriggerEnter(Collider& other)
{
    if (IsPlayerCar(other)) CarCame();
}

void TimedZone::OnTriggerStay(Collider& other)
{
    if (IsPlayerCar(other) && timer > waitTime && !std::exchange(isTriggered, true)) TimeIsUp();
}

void TimedZone::OnTriggerExit(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    startTimer = isTriggered = false;
    timer = 0;
}

Notice TimedZone::WhileInside(const LocalisableText& text)
{
    return Notice::Of(text).While(this, [this] { return startTimer; });
}

// At a red light, say, one may come close.
bool NoZoneTrigger::MayLeave() const
{
    constexpr float Slow = 1; // metres per second
    return PlayerVelocity() > Slow;
}

void NoZoneTrigger::CarCame()
{
    TimedZone::CarCame();
    isWarned = MayLeave();
    if (isWarned) judge::Warn(Notice::Of(reason));
}

void NoZoneTrigger::TimeIsUp()
{
    if (isWarned && costsStar) return judge::Blame(judge::Rule::Lane, Notice::Of(reason), &Owner());
    judge::Warn(Notice::Of(reason));
    if (std::exchange(isWarned, true)) return;
    timer = 0; // once more, from now on
    isTriggered = false;
}

void LoadingZone::OnStart()
{
    waitTime = KRVGameConstants::LoadingZoneDuration;
    if (auto* animator = Get<Animator>()) animator->SetEnabled(false);
    TimerPanel->SetActive(false);
}

void LoadingZone::StartTimer()
{
    startTimer = true;
    TimerPanel->SetActive(true);
}

void LoadingZone::OnTriggerStay(Collider& other)
{
    TimedZone::OnTriggerStay(other);
    const float left = std::max(waitTime - timer, 0.0f);
    timeRemaining->SetText(static_cast<int>(left));
    timeRingFill->fillAmount = left / waitTime;
}

void LoadingZone::OnTriggerExit(Collider& other)
{
    TimedZone::OnTriggerExit(other);
    if (IsPlayerCar(other)) TimerPanel->SetActive(false);
}

// Whoever passes on the road keeps it in.
bool LoadingZone::MayLeave() const
{
    const Object* car = PlayerCar();
    return !car || !CityDrivers::Get().HasCarBeside(*car);
}

void LoadingZone::TimeIsUp()
{
    TimerPanel->SetActive(false);
    if (costsStar) return judge::Blame(judge::Rule::NoStopping, WhileInside(reason), &Owner());
    judge::Warn(WhileInside(reason));
}

// At a red light, say, both wait. Whoever stands or rolls at the edge already has done what he can.
bool EmergencySignal::MayLeave() const
{
    constexpr float Slow = 6; // metres per second
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    const traffic::Guest* player = drivers ? drivers->Player() : nullptr;
    if (player && player->hasMadeWay && player->speed < Slow) return false;
    return PlayerVelocity() > 1 || !judge::IsHeldUp();
}

void EmergencySignal::TimeIsUp()
{
    OnBreakingSignal();
    if (costsStar) return judge::Blame(judge::Rule::Yield, WhileInside(Reason), &Owner());
    judge::Warn(WhileInside(Reason));
}
