// What a paused level offers: to drive on, to begin anew, and the settings of controls and sound.
#pragma once

#include "framework/dialogs/pause_window.h"

class YVBPauseWindow : public PauseWindow
{
    COMPONENT(YVBPauseWindow)

public:
    std::string LevelScene;                             // added after LoadLevel; {0} is the number of the level
    Ref<Object> PauseMessage, ControlPanel, SoundPanel; // one of them is shown
    Ref<Object> RestartButton;

    void Show() override;
    void Resume() override;
    void Restart() override;
    void ExitLevel() override;
    void Controls();
    void Sounds();
    void Message();
    void LoadLevel();

private:
    Routine LoadLevelSoon();
    void ShowPanel(const Ref<Object>& panel, const char* button);
};
