// The drive of the older game, the scene "GamePlay": its pause, and the ways to its end.
#pragma once

#include "older/hub/buttons.h"

class GamePlay : public Component
{
    COMPONENT(GamePlay)

public:
    Ref<Object> pauseScreenPanel;
    void PauseGame() { Show(pauseScreenPanel, true); }
    HidesPopup ResumeGame{pauseScreenPanel};

    LoadsScene GameOverWin{"GameOver"}, GameOverLose{"GameOver"};
    void OpenLevelSelect(); // it is only time for an advert
    void Retry();
};

// A button that begins the scene anew.
class ResetLevel : public Component
{
    COMPONENT(ResetLevel)

public:
    void Reset();
};
