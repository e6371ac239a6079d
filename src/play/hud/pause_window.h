// What a paused level offers: to drive on, to begin anew, and the settings.
#pragma once

#include "framework/dialogs/pause_window.h"
#include "framework/localisation/localise_components.h"

class YVBPauseWindow : public PauseWindow
{
    COMPONENT(YVBPauseWindow)

public:
    std::string LevelScene; // added after LoadLevel; {0} is the number of the level
    Ref<Object> RestartButton;
    Ref<framework::LocaliseText> ExitLabel; // of the way out: a lesson's leads to the list of them

    void Show() override;
    void Resume() override;
    void Restart() override;
    void ExitLevel() override;
    void LoadLevel();
    // With a question where that ends a lesson or a passenger's ride.
    void OpenGarage();
    void OpenMenu();
    void GarageEvents(); // the player leaves for the garage

    static inline Event<> restarted, leaving; // a lesson or a race, for the menu

private:
    void Leave(void (YVBPauseWindow::*way)());
    void LeaveForGarage();
    Routine LoadLevelSoon();

    bool couldDrive = false; // before it opened; else the level shows the controls when it is time
};
