// A kind of race that the player pays for, with coins or by watching videos.
#pragma once

#include "core/state/modes.h"
#include "engine/ui/text.h"
#include "framework/localisation/global_localisation.h"
#include "races/race_displays.h"
#include "races/race_mode.h"

class RaceModeButton : public Component
{
    COMPONENT(RaceModeButton)

public:
    RaceModes Mode = RaceModes::SKILLED;
    Ref<Text> ModeName, LevelName, PrizeValue, CoinValue, VideoValue;
    Ref<RaceSigns> Signs;
    int currentLevelNumber = 0; // the race that it starts, counted through the whole game

    void CoinsToEnter();
    void WatchVideoToEnter();

    static inline Event<RaceModes> chosen;
    static inline Event<RaceModes, int, const std::string&> paid; // coins, and their origin
    static inline Event<int> videoCounted;                        // so many
    static inline Event<const char*> hasNoVideo;                  // and why

private:
    void OnCreate() override;
    void Initialise() const;
    void EntrybyAds();
    void LoadLevel();
    RaceMode& ModeData() const;
    const char* Placement() const;
};
