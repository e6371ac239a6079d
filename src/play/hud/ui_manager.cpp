#include "play/hud/ui_manager.h"

#include "core/once.h"
#include "core/services/event_manager.h"
#include "core/state/economy.h"
#include "core/state/game_constants.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/time.h"
#include "engine/ui/group.h"
#include "play/hud/notifications.h"
#include "play/level/game_play_manager.h"
#include "rules/instructor/tutorials.h"
#include "rules/zones/judge.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;

SCENE_FIELDS(UIManager, onScreenUIPanel, leftHand, rightHand, headlightUpper, headlightDipper, headlightOffColor,
             SeatBeltIndicatorText, SeatBeltNotificationText, CoinsAddedText, notificationPanel, notificationTextCenter,
             rewardPenaltyNotification, rewardText, coinsRewardText, penaltySound, DamageFill, FullHealthColor,
             NoHealthColor)
SCENE_NEEDS(UIManager, leftHand, rightHand, notificationPanel, notificationTextCenter, DamageFill)
SCENE_OPERATIONS(UIManager, Accelerator, Brake, TurnButton, StartEngine, SeatBelt, StopBeltAnimation, SwitchGear,
                 ToggleHeadlights, ToggleUpperDipper, BlinkHeadlightsButton, Honk, BackCam, NormalCam, Pause, WinLevel,
                 LoseLevel, HideReward, HideBlinkersNotification, PlayAnimCoin, PlayAnimBP)

namespace
{

const Stored<bool> TutorialDone{"TutorialDone", false};

VehicleControl* Car()
{
    const auto level = LevelController::Instance();
    return level ? level->myCar.Get() : nullptr;
}

}

Ref<UIManager> UIManager::Instance() { return dynamic_cast<UIManager*>(DrivingHud::Instance().Get()); }

void UIManager::OnCreate()
{
    Newest::OnCreate();
    PlayCoinAnimation.Add(this, &UIManager::PlayAnimCoin);
    PlayBpAnimation.Add(this, &UIManager::PlayAnimBP);
    EventManager::ToggleHUD.Add(this, [this](bool on) { onScreenUIPanel->Get<engine::Group>()->SetShown(on); });
}

void UIManager::OnStart()
{
    static const Stored<bool> FirstTime{"First Time", false};
    FirstTime = true;
    ++GameConstants::gamesPlayed;
    if (!IsNewcomer() || TutorialDone) HideTutorial();
    TutorialDone = true;
    UpdateDrive();
    UpdateDamage();
    const auto level = LevelController::Instance();
    onScreenUIPanel->SetActive(level && level->currentGameState == AllGameStates::INGAME);
}

const DrivingLayout& UIManager::Layout() const
{
    return CurrentDrivingType == DrivingType::LEFTHAND ? *leftHand : *rightHand;
}

void UIManager::UpdateDrive()
{
    const DrivingLayout& layout = Layout();
    const ControlType controls = CurrentControlType;
    leftHand->Owner().SetActive(&layout == leftHand);
    rightHand->Owner().SetActive(&layout == rightHand);
    layout.manualGearButton->SetActive(IsManualTransmission);
    layout.brakeReverses->SetActive(!IsManualTransmission);
    layout.steering->Owner().SetActive(controls == ControlType::STEERING);
    layout.touchButtons->SetActive(controls == ControlType::TOUCHBUTTONS);
    layout.TiltPanel->SetActive(controls == ControlType::TILTACCELEROMETER);
    layout.ControlPanel->SetActive(controls != ControlType::TILTACCELEROMETER);
    for (size_t i = 0; i < layout.steeringHints.size(); ++i)
        layout.steeringHints[i]->SetActive(i == static_cast<size_t>(controls));
    layout.headlightButtonImage->Owner().Parent()->SetActive(isNightScene());
    layout.engineButton->SetSilently(engineStarted);
    layout.ShowEngine(engineStarted);
    layout.seatBeltButton->SetInteractable(!seatBeltOn);
    if (seatBeltRewarded) StopBeltAnimation();
    if (VehicleControl* car = Car()) car->UpdateManualDrive();
}

void UIManager::ShowOnScreenUI()
{
    const auto level = LevelController::Instance();
    if (level && level->currentGameState == AllGameStates::INGAME) onScreenUIPanel->SetActive(true);
}

void UIManager::HideOnScreenUI() { onScreenUIPanel->SetActive(false); }

void UIManager::HidePedals()
{
    for (const DrivingLayout* layout : {leftHand.Get(), rightHand.Get()})
        for (const Ref<Control>& pedal : {layout->brakeButton, layout->accButton}) pedal->Owner().SetActive(false);
    Accelerator(0);
    Brake(0);
}

// ---- The pedals

// The first lessons give half the power, and half the brake.
bool UIManager::IsLightPressed() const
{
    constexpr int FirstLessons = 3;
    const int number = CurrentLevelNumber();
    return gameMode == GameMode::Campus && number >= 1 && number <= FirstLessons;
}

void UIManager::Accelerator(float value)
{
    VehicleControl* car = Car();
    if (!car) return;
    if (value > 0 && isNightScene() && NightTutorial::nightTutorialDone &&
        !std::exchange(isUpperDipperActivated, true) && car->isUpperHeadlight == VehicleControl::Beam::Off)
    {
        car->isUpperHeadlight = VehicleControl::Beam::Low;
        ToggleUpperDipper();
    }
    if (value != 0) PedalUsed();
    if (!engineStarted) return;
    if (value > 0) CheckSeatBelt();
    car->SetAccelerationPressed(value > 0.01f);
    car->CarAccelForward(value <= 0.01f ? 0 : IsLightPressed() ? 0.5f : 1);
}

void UIManager::Brake(float value)
{
    VehicleControl* car = Car();
    if (!car) return;
    // A driver who reacts needs no slow motion. What stands still waits.
    if (value != 0 && time::Scale() > 0 && time::Scale() < 1) time::SetScale(1);
    if (value != 0) PedalUsed(), CheckSeatBelt();
    car->CarAccelBack(value > -0.01f ? 0 : IsLightPressed() ? -0.5f : -1);
}

// By the player: pause and the end of a drive only let go of them.
void UIManager::PedalUsed()
{
    EndFirstDriveTutorial();
    if (gameMode == GameMode::Extreme && Once("ExtremeFTUE"))
        Say(LocalisableText::CreateLocalised("Extreme.MessageOneHealth"), true);
    StartEngine();
}

// Whoever drives off without the belt breaks a rule. In the very first lesson he is reminded.
void UIManager::CheckSeatBelt()
{
    if (std::exchange(seatBeltRewarded, true)) return;
    CallLater("StopBeltAnimation", 1);
    if (seatBeltOn) return;
    if (CurrentLevelNumber() == 1 && gameMode == GameMode::Campus) return Say(SeatBeltNotificationText, true);
    judge::Blame(judge::Rule::SeatBelt, Notice::Of(SeatBeltIndicatorText));
}

// ---- Steering

void UIManager::TurnButton(float value)
{
    if (const auto level = GamePlayManager::Instance()) level->buttonSensitivity = value;
}

float UIManager::WheelAngle() const { return Layout().steering->GetAngle(); }
