#include "rules/zones/traffic_signal.h"

#include "core/state/economy.h"
#include "core/state/run.h"
#include "engine/core/time.h"
#include "rules/player_car.h"
#include "rules/zones/stop_line.h"
#include "services/firebase_events_manager.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;

SCENE_FIELDS(TrafficSignalTrigger, signalType, SignalMessage, SignalDone)
SCENE_OPERATIONS(TrafficSignalTrigger, SetSignalDoneTime)
SCENE_FIELDS(SignalLine, light, red, yellow, green)
SCENE_NEEDS(SignalLine, light, red, yellow, green)
SCENE_FIELDS(TrafficSignal, signalAnim, RedLightTime, YellowLightTime, GreenLightTime)
SCENE_OPERATIONS(TrafficSignal, StartSignal)
SCENE_FIELDS(TrafficDetector, detect, detector, reason)
SCENE_OPERATIONS(TrafficDetector, ScreenshotEffect)

void TrafficSignalTrigger::OnCreate() { TriggerStartTime = time::Now() - TrafficSignalActivateTime; }
void TrafficSignalTrigger::SetSignalDoneTime() { TriggerStartTime = time::Now(); }

void TrafficSignalTrigger::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || !other.Owner().GetInParents<VehicleControl>() || !DrivesAlong(Owner())) return;
    if (time::Now() - TriggerStartTime < TrafficSignalActivateTime) return;
    SetSignalDoneTime();
    SignalDone();
    switch (signalType)
    {
    case SignalLight::RED: return waitsForPhoto ? void() : Blame();
    case SignalLight::YELLOW: return void(judge::Reward(0, TrafficSignalPoints, {}));
    case SignalLight::GREEN:
        if (judge::Reward(TrafficSignalsCoinsReward, TrafficSignalPoints, Notice::Of(SignalMessage)))
            KRVFirebaseEventsManager::NoticeEvent()
                .With("count_coins", TrafficSignalsCoinsReward.Get())
                .With("popup_name", "signal_followed")
                .Send();
    }
}

void TrafficSignalTrigger::Blame() const { judge::Blame(judge::Rule::Lights, Notice::Of(SignalMessage), &Owner()); }

// ---- The stop line

void SignalLine::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    const Ref<VehicleControl> car = CarOf(other);
    if (BacksUp(*car)) return void(StartRoutine(SeeWhetherItDrivesOn(car)));
    if (!ComesForward(Owner())) return;
    if (light->Now().type == city::LightType::Red && LateStop::MayBe(*car))
        return void(StartRoutine(SeeWhetherItStops(car)));
    Judge();
}

void SignalLine::Judge() const
{
    const city::LightType type = light->Now().type;
    red->Owner().SetActive(type == city::LightType::Red);
    yellow->Owner().SetActive(type == city::LightType::Yellow);
    green->Owner().SetActive(type == city::LightType::Green);
}

Routine SignalLine::SeeWhetherItStops(Ref<VehicleControl> car)
{
    LateStop stop(*car);
    for (; light->Now().type == city::LightType::Red; co_await NextFrame())
        if (stop.DrivesOn(LocalisableText::CreateLocalised("Rules.StopSign.Late")))
        {
            red->Owner().SetActive(true);
            co_return;
        }
    green->Owner().SetActive(stop.HasStopped()); // he has waited like anybody else
}

// Whoever backs up over the line runs no light, until he drives forward from there.
Routine SignalLine::SeeWhetherItDrivesOn(Ref<VehicleControl> car)
{
    constexpr float Creeps = 1; // metres
    for (Vector3 from = car->Owner().Position();; co_await NextFrame())
    {
        const float way = glm::dot(car->Owner().Position() - from, car->Owner().Forward());
        if (way > Creeps) break;
        if (way < 0) from = car->Owner().Position();
    }
    Judge();
}

void SignalLine::OnTriggerExit(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    StopRoutines();
    for (const auto& judge : {red, yellow, green}) judge->Owner().SetActive(false);
}

// ---- A light that waits

void TrafficSignal::OnCreate()
{
    if (!signalAnim) signalAnim = Get<Animator>();
}

void TrafficSignal::StartSignal()
{
    StopRoutines();
    StartRoutine(PlayOnce());
}

Routine TrafficSignal::PlayOnce()
{
    co_await Seconds(RedLightTime);
    signalAnim->SetTrigger("Yellow");
    co_await Seconds(YellowLightTime);
    signalAnim->SetTrigger("Green");
    co_await Seconds(GreenLightTime);
    signalAnim->SetTrigger("Red");
}

// ---- Two zones

void TrafficDetector::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    if (detect)
    {
        if (auto* judge = detector->GetInParents<TrafficDetector>()) judge->isRed = true;
        return;
    }
    if (std::exchange(isRed, false)) judge::Blame(judge::Rule::Lights, Notice::Of(reason), &Owner());
}
