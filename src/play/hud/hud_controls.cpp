// The controls beside pedals and wheel.

#include "core/state/game_constants.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "play/hud/ui_manager.h"
#include "play/kinds/drive_kind.h"
#include "play/level/game_play_manager.h"
#include "services/firebase_events_manager.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/drive/speed.h"
#include "vehicle/looks/cars.h"

using namespace KRVGameConstants;

namespace
{

void CountTap(const char* button)
{
    AnalyticsEvent("tap_screen_button")
        .With("content_name", ChapterPlayed())
        .With("level", LastPlayedLevelNo.Get())
        .With("source", "ingame_screen")
        .With("button_name", button)
        .Send();
}

}

bool UIManager::engineStarted()
{
    const auto level = LevelController::Instance();
    return level && level->engineStarted;
}

bool UIManager::seatBeltOn()
{
    const auto level = GamePlayManager::Instance();
    return level && level->cockpit.Belt().IsOn();
}

bool UIManager::seatBeltRewarded()
{
    const auto level = GamePlayManager::Instance();
    return level && level->cockpit.Belt().IsSettled();
}

void UIManager::StartEngine() { GamePlayManager::Instance()->cockpit.StartEngine(); }
void UIManager::StartEngine(bool isON) { GamePlayManager::Instance()->cockpit.SwitchEngine(isON); }

void UIManager::EngineSwitched(bool isOn)
{
    GiveWay();
    CountTap("start_stop");
    Layout().ShowEngine(isOn);
}

void UIManager::SeatBelt()
{
    GiveWay();
    CountTap("seatbelt");
    StopBeltAnimation();
    Layout().ShowBelt(true, false);
    GamePlayManager::Instance()->cockpit.PutOnBelt();
}

void UIManager::StopBeltAnimation()
{
    if (auto* animator = Layout().seatBeltButton->Get<Animator>()) animator->SetTrigger("Stop");
}

void UIManager::SwitchGear()
{
    VehicleControl& car = *LevelController::Instance()->myCar;
    car.ReverGearOn(!car.reverseGearActive);
}

void UIManager::ToggleHeadlights()
{
    headlightsOn = !headlightsOn;
    LevelController::Instance()->myCar->HeadlightsOn(headlightsOn);
    CountTap(headlightsOn ? "headlight_on" : "headlight_off");
}

void UIManager::ToggleUpperDipper() { LevelController::Instance()->myCar->ToggleUpperDipper(); }

void UIManager::UpdateHeadlightButton(VehicleControl::Beam beam)
{
    for (const auto& layout : {leftHand, rightHand})
    {
        Image& image = *layout->headlightButtonImage;
        image.color = beam == VehicleControl::Beam::Off ? headlightOffColor : Color();
        if (beam == VehicleControl::Beam::Low) image.sprite = headlightDipper;
        if (beam == VehicleControl::Beam::High) image.sprite = headlightUpper;
    }
}

Routine UIManager::AskForHeadlights()
{
    constexpr float Time = 4; // seconds
    const Ref<Animator> button = Layout().headlightButtonImage->Owner().Parent()->Get<Animator>();
    button->SetEnabled(true);
    button->Rewind();
    co_await Seconds(Time);
    button->SetTrigger("Stop");
}

void UIManager::Honk()
{
    CountTap("horn");
    if (auto* rig = LevelController::Instance()->myCar->Get<Cars>()) rig->Honk();
}

void UIManager::Pause() { ThisDrive().Pause(*this); }

void UIManager::BackCam()
{
    if (const auto camera = MyCarCamera::Instance()) camera->BackCam();
}

void UIManager::NormalCam()
{
    if (const auto camera = MyCarCamera::Instance()) camera->NormalCam();
}

void UIManager::GlanceBack(bool on)
{
    if (const auto camera = MyCarCamera::Instance()) camera->GlanceBack(on);
}

// The level waits while the player looks elsewhere.
void UIManager::OnFocus(bool focused)
{
    if (LevelController::Instance()) ThisDrive().PlayerLooks(focused);
}

void UIManager::WinLevel()
{
    winLevelPressed = true;
    LevelController::Instance()->WinTheGame();
}

void UIManager::LoseLevel()
{
    LoseLevelPressed = true;
    LevelController::Instance()->LoseTheGame();
}

void UIManager::UpdateSpeed(float value)
{
    const VehicleControl& car = *LevelController::Instance()->myCar;
    const float topSpeed = car.carSetting.LimitForwardSpeed;
    const bool rollsBack = glm::dot(car.myRigidbody->Velocity(), car.Owner().Forward()) * ShownSpeed(1) < -1;
    Layout().speedText->SetText(static_cast<int>(value));
    Layout().speedRing->fillAmount = 0.75f * Clamp01(value / topSpeed);
    Layout().inReverse->SetActive(rollsBack || (!car.NeutralGear && car.currentGear == 0));
    Layout().gearOn->SetActive(!car.reverseGearActive);
    Layout().gearReverse->SetActive(car.reverseGearActive);
}
