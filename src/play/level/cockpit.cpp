#include "play/level/cockpit.h"

#include "core/once.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "framework/game/game_manager.h"
#include "rules/instructor/tutorials.h"
#include "rules/zones/judge.h"
#include "services/firebase_events_manager.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/drive/slow_motion.h"
#include "vehicle/driving/vehicle_control.h"

#include <set>

using namespace KRVGameConstants;

namespace
{

constexpr float Released = 0.01f; // of a pedal

// Engine and belt pay for a drive, not for two buttons: a level that begins anew pays only after one that came to its end, or
// that was left after a long way. A new lesson pays in any case, once.
struct StartPay
{
    static constexpr float Shortest = 95; // metres; the first lesson has a hundred
    static constexpr float Enough = 1500; // of drives that were left
    float driven = Enough;                // since they have paid
    Ref<LevelController> drive;           // the one that pays
    std::set<int> begun;                  // lessons that weren't won yet

    bool IsFor(LevelController& level)
    {
        const auto* lesson = chapterMode == ChapterMode::Career ? SelectedOf<Level>() : nullptr;
        const bool isNew = lesson && lesson->StarsWonCount() == 0 && begun.insert(lesson->Number).second;
        if (drive.Get() != &level && (isNew || driven >= Enough)) driven = 0, drive = level;
        return drive.Get() == &level;
    }
};
StartPay startPay;
BEFORE_FIRST_SCENE([] { startPay = {}; })

void Reward(int coins, int points, const char* praise, const char* popup)
{
    if (judge::Reward(coins, points, Notice::Of(praise)))
        KRVFirebaseEventsManager::NoticeEvent().With("count_coins", coins).With("popup_name", popup).Send();
}

}

void Cockpit::CountWay(float metres) { startPay.driven += metres; }

void Cockpit::CountEnd()
{
    if (startPay.driven >= StartPay::Shortest) startPay.driven = StartPay::Enough;
}

// ---- The pedals

void Cockpit::Accelerate(float value)
{
    VehicleControl* car = level.myCar.Get();
    if (!car) return;
    if (value > 0) SwitchHighBeamOn(*car);
    if (value != 0) PedalUsed();
    if (!level.engineStarted) return;
    if (value > 0) DriveOff();
    car->CarAccelForward(value > Released ? Power() : 0);
}

void Cockpit::Brake(float value)
{
    VehicleControl* car = level.myCar.Get();
    if (!car) return;
    if (value != 0)
    {
        DriverReacts();
        const bool couldDrive = level.engineStarted; // else it only starts the engine, and nobody needs the belt yet
        PedalUsed();
        if (couldDrive) DriveOff();
    }
    constexpr float Still = 1;                                // as the speedometer shows it
    const bool backsUp = car->Backward || car->speed < Still; // with the pedal that brakes while the car drives on
    car->CarAccelBack(value > -Released ? 0 : backsUp ? -Power() : -1);
}

void Cockpit::ReleasePedals()
{
    Accelerate(0);
    Brake(0);
}

// Of the gas. The brakes are whole: a beginner needs them most.
float Cockpit::Power() const { return IsInFirstLessons() ? 0.5f : 1; }

// By the driver: pause and the end of a drive only release them.
void Cockpit::PedalUsed()
{
    const auto hud = DrivingHud::Instance();
    if (hud && gameMode == GameMode::Extreme && !WasOnce("ExtremeFTUE"))
        hud->ShowNotificationPanel(
            Mood::Calm, Notice::Of("Extreme.MessageOneHealth").Important().Then([] { Once("ExtremeFTUE"); }));
    StartEngine();
}

void Cockpit::DriveOff()
{
    constexpr float ToNotice = 1; // seconds, while the button still asks for the belt
    const auto hud = DrivingHud::Instance();
    if (belt.IsSettled() || !hud) return;
    belt.DriveOff(*hud);
    hud->CallLater("StopBeltAnimation", ToNotice);
}

void Cockpit::SwitchHighBeamOn(VehicleControl& car)
{
    if (!isNightScene() || !NightTutorial::nightTutorialDone || std::exchange(isUpperDipperActivated, true)) return;
    if (car.isUpperHeadlight != VehicleControl::Beam::Off) return;
    car.isUpperHeadlight = VehicleControl::Beam::Low;
    car.ToggleUpperDipper();
}

// ---- The switches

void Cockpit::StartEngine()
{
    startEngineByAccBrake = true;
    if (!level.engineStarted) SwitchEngine(true);
}

void Cockpit::SwitchEngine(bool isOn)
{
    level.engineStarted = isOn;
    engineSwitched(isOn);
    if (const auto tutorial = Tutorialmanager::Instance(); tutorial && isOn) tutorial->EngineIsOn();
    if (startEngineByAccBrake) return;
    if (isOn)
        Reward(startPay.IsFor(level) ? EngineStartReward : 0, 0, "Engine.Started", "start_engine");
    else
        ReleasePedals();
}

// Only what it pays is said: he hasn't touched them.
void Cockpit::StaysReady()
{
    const int coins = startPay.IsFor(level) ? EngineStartReward + PutSeatBeltCoinsReward : 0;
    StartEngine();
    if (belt.PutOn()) judge::Reward(coins, SeatBeltPoints, coins > 0 ? Notice::Of("SeatBelt.IsOn") : Notice());
}

void Cockpit::PutOnBelt()
{
    if (const auto tutorial = Tutorialmanager::Instance()) tutorial->BeltIsOn(level.engineStarted);
    if (belt.PutOn())
        Reward(startPay.IsFor(level) ? PutSeatBeltCoinsReward : 0, SeatBeltPoints, "SeatBelt.IsOn", "seatbelt");
}
