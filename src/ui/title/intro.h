// The title screen: waits a moment or for a tap, asks for the consent where that is missing, and opens the menu.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

class Intro : public Component
{
    COMPONENT(Intro)

public:
    Ref<Object> exitGamePanel;
    bool isDelay = true;     // goes on without a tap
    float DelayDuration = 3; // seconds

    // Of the buttons.
    void TapToContinue();
    void ExitGameYes();
    void ExitGameNo();
    void UpdatePopUpArray(); // room for the cars to come
    void BackKey();
    void StaticExitAd(); // the game's page in the store

    void JustContinue();
    void ContinueGame();

private:
    void OnStart() override;
    void GoOnLater();
};
