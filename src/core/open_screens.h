// Which of the game's screens there are right now, for the rooms below them: statistics say where the player is, and a
// banner keeps off the road.
//
//     void Garage::OnCreate() { OpenScreens::Add(GameScreen::Garage, *this); }     // there until it is destroyed
#pragma once

#include "engine/core/component.h"

#include <array>

enum class GameScreen {
    MainMenu,
    Level, // one that is being driven
    GameOver,
    Garage,
    Interim,
    RaceResult,
    FreeDriveInterval,
    ScratchCard,
    VipCrate,
    SafePopup, // the safe-driving pop-up of a level
    Count
};

namespace OpenScreens
{

inline std::array<Ref<Component>, static_cast<size_t>(GameScreen::Count)> latest;

inline void Add(GameScreen screen, Component& component) { latest[static_cast<size_t>(screen)] = component; }
inline void Remove(GameScreen screen) { latest[static_cast<size_t>(screen)] = nullptr; } // one that is only hidden
inline bool Has(GameScreen screen) { return latest[static_cast<size_t>(screen)] != nullptr; }

// For statistics: the screen behind a gift or an offer.
inline const char* Asking()
{
    return Has(GameScreen::Interim) ? "interim" : Has(GameScreen::GameOver) ? "level_end" : "home";
}

}
