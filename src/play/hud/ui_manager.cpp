#include "play/hud/ui_manager.h"

#include "core/once.h"
#include "core/services/event_manager.h"
#include "core/state/game_constants.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/group.h"
#include "engine/ui/key_binding.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/game/game_manager.h"
#include "play/kinds/drive_kind.h"
#include "play/level/count_down_timer.h"
#include "play/level/game_play_manager.h"
#include "rules/instructor/tutorials.h"
#include "services/ad_helper.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;

SCENE_FIELDS(UIManager, onScreenUIPanel, leftHand, rightHand, headlightUpper, headlightDipper, headlightOffColor,
             SeatBeltIndicatorText, SeatBeltNotificationText, CoinsAddedText, notificationPanel, notificationTextCenter,
             lostStar, pauseIcon, rewardPenaltyNotification, rewardText, coinsRewardText, penaltySound, DamageFill,
             damageHint, FullHealthColor, NoHealthColor, UpdateBrakeButton)
SCENE_NEEDS(UIManager, leftHand, rightHand, notificationPanel, notificationTextCenter, lostStar, pauseIcon, DamageFill)
SCENE_OPERATIONS(UIManager, Accelerator, Brake, TurnButton, StartEngine, SeatBelt, StopBeltAnimation, SwitchGear,
                 ToggleHeadlights, ToggleUpperDipper, BlinkHeadlightsButton, Honk, BackCam, NormalCam, GlanceBack,
                 Pause, WinLevel, LoseLevel, HideReward, HideBlinkersNotification, PlayAnimCoin, PlayAnimBP,
                 UpdateDrive)

static Stored<bool> TutorialDone{"TutorialDone", false};

Ref<UIManager> UIManager::Instance() { return dynamic_cast<UIManager*>(DrivingHud::Instance().Get()); }

void UIManager::OnCreate()
{
    Newest::OnCreate();
    PlayCoinAnimation.Add(this, &UIManager::PlayAnimCoin);
    PlayBpAnimation.Add(this, &UIManager::PlayAnimBP);
    Cockpit::engineSwitched.Add(this, &UIManager::EngineSwitched);
    VehicleControl::beamChosen.Add(this, &UIManager::UpdateHeadlightButton);
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &UIManager::WriteSaid);
    EventManager::ToggleHUD.Add(this, [this](bool on) { onScreenUIPanel->Get<engine::Group>()->SetShown(on); });
}

void UIManager::OnStart()
{
    HasDriven = 1;
    ++GameConstants::gamesPlayed;
    if (!IsNewcomer() || TutorialDone) HideTutorial();
    UpdateDrive();
    UpdateDamage();
    if (gameMode == GameMode::Campus && ThisDrive().isLesson && !IsInFirstLessons() && !WasOnce(DamageExplained))
        StartRoutine(ExplainDamage());
    if (IsInGameBannerOn() == 1) KRVAdHelper::ToggleBanner(true);
    ThisDrive().Dress(*this);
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
    layout.ShowEngine(engineStarted());
    // In the first lesson its steps ask for the belt.
    layout.ShowBelt(seatBeltOn(), !Tutorialmanager::Instance() || !Tutorialmanager::IsForPlayer());
    if (seatBeltRewarded()) StopBeltAnimation();
    const auto level = LevelController::Instance();
    if (!level || !level->myCar) return;
    level->myCar->UpdateManualDrive();
    UpdateHeadlightButton(level->myCar->ShiningBeam());
}

void UIManager::ShowOnScreenUI()
{
    const auto level = LevelController::Instance();
    if (!level || level->currentGameState != AllGameStates::INGAME) return;
    onScreenUIPanel->SetActive(true);
    UpdateDrive();
    TutorialDone = true; // whoever turned back before has seen nothing of it
    if (const auto steps = Tutorialmanager::Instance()) steps->ShowWithControls(true);
    if (std::exchange(wantsBelt, false) && !seatBeltOn()) SeatBelt();
    if (std::exchange(wantsEngine, false) && !engineStarted()) StartEngine(true);
    if (!seatBeltRewarded() && ThisDrive().waitsForBelt) StartRoutine(ShowBeltFirst());
}

// Whoever holds the gas key since getting in would drive off before he can see that the belt is open.
Routine UIManager::ShowBeltFirst()
{
    constexpr float ToSeeIt = 1.5f; // seconds
    const Ref<KeyBinding> gas = Layout().accButton->Get<KeyBinding>();
    if (!gas) co_return;
    gas->SetEnabled(false);
    for (float left = ToSeeIt; left > 0 && !seatBeltOn(); left -= time::Delta()) co_await NextFrame();
    if (gas) gas->SetEnabled(true);
}

// A newcomer takes the bar for fuel. Nobody reads two things at a time.
Routine UIManager::ExplainDamage()
{
    constexpr float Quiet = 1.5f, Stays = 7, ToRead = 3; // seconds; what was read doesn't come back
    const auto isQuiet = [this] { return onScreenUIPanel->IsActive() && seatBeltRewarded() && !Instructor().Said(); };
    for (float quiet = 0; quiet < Quiet; quiet = isQuiet() ? quiet + time::Delta() : 0) co_await NextFrame();
    if (!Once(DamageExplained)) co_return;
    for (float seen = 0; seen < Stays;)
    {
        const bool isSeen = !Instructor().Said(); // it lies where his words come
        damageHint->SetShown(isSeen);
        if (isSeen || seen > ToRead) seen += time::Delta();
        co_await NextFrame();
    }
    damageHint->SetShown(false);
}

void UIManager::OnFrame()
{
    ShowSaid();
    const auto level = LevelController::Instance();
    const auto countdown = CountDownTimer::Instance();
    const bool isGettingIn = level && level->currentGameState == AllGameStates::INGAME;
    const bool isCounting = countdown && countdown->Panel->IsActive();
    if (onScreenUIPanel->IsActive() || !(isGettingIn || isCounting) || !framework::DialogManager::AreKeysFree()) return;
    const auto isPressed = [](const Component& control) {
        const auto* binding = control.Get<KeyBinding>();
        return binding && std::ranges::any_of(binding->keys, input::WasKeyPressed);
    };
    wantsBelt |= isPressed(*Layout().seatBeltButton);
    wantsEngine |= isPressed(*Layout().engineButton);
}

void UIManager::HideOnScreenUI()
{
    onScreenUIPanel->SetActive(false);
    if (const auto steps = Tutorialmanager::Instance()) steps->ShowWithControls(false);
}

void UIManager::HidePedals()
{
    for (const DrivingLayout* layout : {leftHand.Get(), rightHand.Get()})
        for (const Ref<Control>& pedal : {layout->brakeButton, layout->accButton}) pedal->Owner().SetActive(false);
    Accelerator(0);
    Brake(0);
}

// ---- The pedals

void UIManager::Accelerator(float value)
{
    if (value != 0) EndFirstDriveTutorial();
    if (const auto level = GamePlayManager::Instance()) level->cockpit.Accelerate(value);
}

void UIManager::Brake(float value)
{
    if (value != 0) EndFirstDriveTutorial();
    if (const auto level = GamePlayManager::Instance()) level->cockpit.Brake(value);
}

// ---- Steering

void UIManager::TurnButton(float value)
{
    if (const auto level = GamePlayManager::Instance()) level->buttonSensitivity = value;
}

float UIManager::WheelAngle() const { return Layout().steering->GetAngle(); }
