// The dialog of a paused level. It opens with LevelManager::PauseLevel; its buttons call the operations below.
#pragma once

#include "framework/dialogs/dialog_instance.h"
#include "framework/game/singleton.h"

#include <string>

namespace framework
{

class PauseWindow : public Singleton<PauseWindow>
{
    COMPONENT(PauseWindow)

public:
    bool AlwaysResetTimeScale = true; // at once where the level is left; else once it is gone
    // Which of its children of these names are there.
    bool ShowRestart = false, ShowOptions = false, ShowExitLevel = false, ShowQuit = false;
    std::string ExitLevelScene; // none: a window of the game's own leads on

    Ref<framework::DialogInstance> DialogInstance; // the one on the same object

    virtual void Show();
    virtual void Resume();
    virtual void Restart(); // the level, from its beginning
    virtual void Options();
    virtual void ExitLevel();
    virtual void Quit(); // the game

protected:
    void GameSetup() override;

private:
    void ResetTimeScale() const;
};

}
