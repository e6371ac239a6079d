// Shortcuts for developers. Without --developer all of them remove themselves from the scenes that hold them.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "play/results/car_upsell_popup.h"

namespace KRVGameConstants
{
inline constexpr bool CheatModeEnabled = false; // for all players: developers have it anyway
}

class CheatModeButtonBase : public engine::Component
{
    COMPONENT(CheatModeButtonBase)

public:
    static void Answer(const std::string& finding); // in the log, however few lines that shows

protected:
    void OnCreate() override;
};

class CheatButton : public CheatModeButtonBase
{
    COMPONENT(CheatButton)

public:
    int CheatCounter = 0; // taps
    int coinstoGive = 1000000;

    void CheatMode();              // the eleventh tap opens everything, once
    void UnlockAllCarsandLevels(); // but the free drive, so that its own way in can be tried
    void GiveCoins();
    void WIN(); // the level that runs
    void DeleteAll() {}
};

// A scene that holds one opens every car and every level, those of the free drive too.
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

// Leafs through the cars that are offered after wins, on one of the offer's cards. Hidden until its scene shows it.
class ChangeUpsellImageCheat : public CheatModeButtonBase
{
    COMPONENT(ChangeUpsellImageCheat)

public:
    engine::Ref<UpsellHandler> upsellHandler;
    int index = 0;
    engine::Ref<engine::Text> showText;

    void LoadNextImage();

private:
    void OnCreate() override;
    void OnStart() override;
    engine::Routine ShowName();
    void Say(const std::string& text) const;
};

// ---- Older scenes have these three, and they do nothing

class CHEATDebugOn : public CheatModeButtonBase
{
    COMPONENT(CHEATDebugOn)

public:
    engine::Ref<engine::Toggle> toggle;
    void ToggleValueChange(bool) {}
};

class CHEATTestADsToggle : public CheatModeButtonBase
{
    COMPONENT(CHEATTestADsToggle)

public:
    engine::Ref<engine::Toggle> toggle;
    void ToggleValueChange(bool) {}
};

class ChangeCarCheat : public engine::Component
{
    COMPONENT(ChangeCarCheat)

public:
    engine::Ref<engine::Button> b;
    engine::Ref<engine::Text> CarName;
    void ChangeCar() {}

private:
    void OnStart() override;
};
