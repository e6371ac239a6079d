// The pause of the older game, the scene "Pause": it lies over a drive, and asks before the player leaves it.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "framework/game/newest.h"
#include "older/hub/buttons.h"

class Pause : public framework::Newest<Pause>
{
    COMPONENT(Pause)

public:
    static inline bool inPause = false; // until Resume

    Ref<Object> pausePanel, reallyWantToQuitPanel, reallyWantToRestartPanel, reallyWantToGoToGaragePanel;
    bool OnClickedLevelHome = false; // whoever leaves wants the menu, not the levels
    Ref<Slider> sensitivitySlider;   // of the steering
    Ref<Image> CarOnGarageBtn;       // any of nine: "1" to "9", where there are such pictures

    // Older scenes set these, and nothing follows from them.
    Ref<Object> lhcSelectBtn, lhcSelectedBtn, rhcSelectBtn, rhcSelectedBtn, CarUnlockBlip;
    Ref<Slider> sfxSlider, musicSlider;
    std::vector<std::string> quitTextOptions = std::vector<std::string>(2);
    void UpdateMusic() {}

    void Resume();
    void Home();
    void LevelSelect();
    void Yes();
    void No();
    void Restart();
    void RestartYes();
    void RestartNo();
    void OpenSettings();
    void AskGoToGarage() { Show(reallyWantToGoToGaragePanel, true); }
    LoadsScene GoToGarageYes{"Garage"};
    HidesPopup GoToGarageNo{reallyWantToGoToGaragePanel};
    void ChangeSensitivity(float value);

private:
    void OnCreate() override;
    void OnDestroy() override;
    void Ask(const Ref<Object>& question, bool asks); // in place of the panel
    void Leave();
};
