// The screen of a running level: the driver's controls, the instructor's notices, the damage bar. It comes with the scene
// "HUD", which every level adds.
//
// Each control of the scene calls one of the operations below; keys press the controls. What the driver does with engine, belt
// and pedals is passed on to the level's Cockpit.
#pragma once

#include "engine/animation/animator.h"
#include "engine/audio/audio.h"
#include "engine/ui/group.h"
#include "framework/dialogs/dialog_instance.h"
#include "play/hud/driving_layout.h"
#include "play/hud/speech.h"
#include "rules/instructor/load_instructor_image.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/driving/vehicle_control.h"

class UIManager : public DrivingHud
{
    COMPONENT(UIManager)

public:
    static Ref<UIManager> Instance();

    // The controls of the hand that the player has chosen.
    const DrivingLayout& Layout() const;
    void UpdateDrive(); // after a change of the settings
    void ShowOnScreenUI() override;
    void HideOnScreenUI() override;
    void HidePedals() override;

    // ---- The pedals: a press, and 0 for the release

    void Accelerator(float value); // above 0
    void Brake(float value);       // below 0

    // ---- Steering

    void TurnButton(float value); // -1 left .. 1 right
    float WheelAngle() const override;

    // ---- The other controls (hud_controls.cpp)

    void StartEngine(bool isON); // its switch has been turned on, or off
    void StartEngine();          // a pedal turns it on, which pays nothing
    void EngineSwitched(bool isOn);
    void SeatBelt();
    void HideTutorial();
    void StopBeltAnimation(); // which asks for the belt
    void SwitchGear();
    void ToggleHeadlights();
    void ToggleUpperDipper();
    void UpdateHeadlightButton(VehicleControl::Beam beam);
    void BlinkHeadlightsButton() { StartRoutine(AskForHeadlights()); } // for a while
    void Honk();
    void BackCam();   // the next view from the car
    void NormalCam(); // or what is behind it
    void GlanceBack(bool on);
    void Pause(); // a race asks whether to leave it
    void WinLevel();
    void LoseLevel();
    void UpdateSpeed(float value) override;

    static bool engineStarted();
    static bool seatBeltOn();
    static bool seatBeltRewarded(); // whether the belt was on in time is settled
    bool headlightsOn = false;

    // ---- A lost drive (revive_popup.cpp)

    bool OfferRevive(std::function<void(bool goesOn)> answered) override;
    void ReviveVehicle(); // a video has paid for it
    std::function<void(bool goesOn)> reviveAnswered;

    // ---- Notices (hud_notices.cpp)

    void ShowNotificationPanel(Mood mood, const Notice& notice) override;
    void ShowRewardPenaltyNotification(int reward, const Notice& reason) override;
    void HideReward();
    const Notice* Told() const; // what the instructor says just now; none: nothing
    void HideNotices() override;
    void ShowBlinkersNotification(const Notice& hint) override;
    void HideBlinkersNotification();
    void UpdateDamage() override;
    void EndFirstDriveTutorial() override;
    bool IsInFirstDriveTutorial() const override;
    void PlayAnimCoin();
    void PlayAnimBP();

    static inline Event<> PlayCoinAnimation, PlayBpAnimation; // something was picked up

    // ---- Set in the scene

    Ref<DrivingLayout> leftHand, rightHand;
    Ref<Sprite> headlightUpper, headlightDipper;
    Color headlightOffColor;
    LocalisableText CoinsAddedText;

    Ref<Object> notificationPanel;
    Ref<Text> notificationTextCenter;
    Ref<Object> lostStar; // beside what has cost one
    Ref<Image> pauseIcon;
    Ref<Object> rewardPenaltyNotification;
    Ref<Text> rewardText, coinsRewardText; // the reason, and the coins
    Ref<AudioSource> penaltySound;
    Ref<Image> DamageFill;
    Color FullHealthColor, NoHealthColor;
    Ref<engine::Group> damageHint; // what the bar is for

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnFocus(bool focused) override;

    Routine AskForHeadlights();
    Routine ShowBeltFirst();
    bool wantsBelt = false, wantsEngine = false; // their keys were quicker than the controls

    Speech& Instructor() const;
    void Say(const Speech::Remark& remark);
    void ShowSaid();
    void WriteSaid(); // in the current language
    void End(Speech::Panel panel);
    void GiveWay();
    Object* PanelOf(Speech::Panel panel) const;
    int shown = 0; // of the sentences

    static constexpr const char* DamageExplained = "DamageExplained";
    Routine ExplainDamage();
};
