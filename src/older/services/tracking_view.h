// The question whether advertisers may follow the player, as older scenes show it: with pictures and buttons of their own.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "services/app_tracking.h"

class ATTSkin : public DataAsset
{
    SCENE_CLASS(ATTSkin)

public:
    Ref<Typeface> FontStyle;
    Ref<Sprite> Border, Bg, gdprCharacter, gameOverCharacter, Logo, ButtonEnableATT, ButtonDisableATT;
};

class AppTrackingTransparencyElement : public Component
{
protected:
    static AppTrackingTransparencyApplication* app() { return FindComponent<AppTrackingTransparencyApplication>(true); }
};

class AppTrackginTransperencyView : public AppTrackingTransparencyElement
{
    COMPONENT(AppTrackginTransperencyView)

public:
    Ref<ATTSkin> Skin;
    std::vector<Ref<Text>> AllTexts;
    Ref<Image> imgBorder, imgGdprCharacter, imgGameOverCharacter, imgLogo, imgBg;
    std::vector<Ref<Button>> btnEnableAtt, btnDisableAtt;
    Ref<Object> gdprView, gameOverView, ATTSource;

    void Init();
    void ToggleATTPopUp(bool on); // nothing in the settings, which have a switch
    void HideAllViews();
    void EnableView() { Owner().SetActive(true); }
    void ApplySkin();
    void OnAccept() { Answer(ATTPrimerState::Accepted); }
    void OnDeny() { Answer(ATTPrimerState::Denied); }
    void OnSettings(bool) {}

private:
    static void Answer(ATTPrimerState answer);
};

class AppTrackingTransperencyController : public AppTrackingTransparencyElement
{
    COMPONENT(AppTrackingTransperencyController)

public:
    Ref<AppTrackginTransperencyView> ATTView;

    void InitAppTracking();
    static bool IsDenied(); // by the device's own settings
    void LogATTStatus() const;
    void RequestATTAuthorisation() {}
};
