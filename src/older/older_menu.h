// What the hub, the level select and the level end of the older game have in common: the player's coins, and the ways to the
// store and the settings.
#pragma once

#include "engine/ui/text.h"
#include "older/buttons.h"

class OlderMenu : public Component
{
    COMPONENT(OlderMenu)

public:
    Ref<Text> coinBalance;

    AddsScene OpenStore{"Store"}, OpenSettings{"Settings"};
    Routine StartSceneCo(std::string levelno); // adds the scene of that name

protected:
    // A class that overrides one of these calls it too.
    void OnStart() override;
    void OnFrame() override;

    static Routine LoadSoon(std::string scene); // once the button has been seen to go down
    static void ShowLoading();
};
