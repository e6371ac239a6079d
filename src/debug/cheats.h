// Shortcuts for developers. Without --developer all of them remove themselves from the scenes that hold them.
#pragma once

#include "engine/core/component.h"

namespace KRVGameConstants
{
inline constexpr bool CheatModeEnabled = false; // for all players: developers have it anyway
}

class CheatModeButtonBase : public engine::Component
{
protected:
    void OnCreate() override;
    static void Answer(const std::string& finding); // in the log, however few lines that shows
};

class CheatButton : public CheatModeButtonBase
{
    COMPONENT(CheatButton)

public:
    int coinstoGive = 1000000;

    void CheatMode(); // the eleventh tap opens everything, once
    void UnlockAllCarsandLevels();
    void GiveCoins();
    void WIN(); // the level that runs

private:
    int CheatCounter = 0;
};

// A scene that holds one opens everything.
class UnlockAll : public CheatModeButtonBase
{
    COMPONENT(UnlockAll)
    void OnStart() override;
};

// Counts a win, and shows the three cars that are offered after every fifth.
class ShowCarUpsellCheat : public CheatModeButtonBase
{
    COMPONENT(ShowCarUpsellCheat)

public:
    void ShowCarUpsellPopupIfPossible();
};
