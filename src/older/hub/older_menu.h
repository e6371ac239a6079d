// What the hub, the level select and the level end of the older game have in common: the player's coins, and the ways to the
// store and the settings.
#pragma once

#include "engine/ui/text.h"
#include "older/hub/buttons.h"

class OlderMenu : public Component
{
    COMPONENT(OlderMenu)

public:
    Ref<Text> coinBalance;

    AddsScene OpenStore{"Store"}, OpenSettings{"Settings"};
    Routine StartSceneCo(std::string levelno); // adds the scene of that name

    static void ShowLoading(); // over this screen, until something else has come

protected:
    // A class that overrides one of these calls it too.
    void OnStart() override;
    void OnFrame() override;

    static constexpr float Moment = 0.1f;       // seconds in which one sees a button go down
    static Routine LoadSoon(std::string scene); // after that

private:
    static inline std::string last; // the scene of the last one that was open
};
