// What the player has set, and what has been asked once.
#pragma once

#include "core/state/modes.h"
#include "engine/storage/stored.h"

namespace KRVGameConstants
{

inline Stored<ControlType, int> CurrentControlType{"CurrentControl", ControlType::STEERING};
inline Stored<DrivingType, int> CurrentDrivingType{"CurrentDrivingType", DrivingType::LEFTHAND};
inline Stored<bool> IsManualTransmission{"IsManualTransmission", false};
inline Stored<bool> ABSOn{"ABSOn", true};
inline Stored<bool> AutoParkingOn{"AutoParkingOn", true};

// Which of the steps below the current car steers with when the device is tilted. A whole number, though kept as a float.
Stored<int, float> tiltSensitivity();
inline constexpr std::array<float, 11> sensitivity{0.4f, 0.5f, 0.6f, 0.8f, 0.9f, 1.0f, 1.2f, 1.4f, 1.8f, 2.0f, 2.2f};
inline constexpr float tiltSensitivityMultiplierTEMP = 1.5f; // for all steps

// MasterVolume in decibels; the others: 0..1
inline Stored<float> MasterVolume{"MasterVolume", 0.5f};
inline Stored<float> MusicVolume{"MusicVolume", 0.5f};
inline Stored<float> EngineVolume{"EngineVolume", 0.5f};

inline Stored<int> SelectedInstructorGroup{"SelectedInstructorGroup", 0, AtLeast(0)};
inline Stored<Mood> SelectedInstructorMood{"SelectedInstructorMood", Mood::Happy, Saves::Later}; // as last seen
inline const ReadOnlyStored<float> LoadingZoneDuration{"LoadingDuration", 5.0f};                 // seconds

inline Stored<bool> KRVGDPRPopupShown{"KRVGDPRPopupShown", false};
inline Stored<bool> HasBeenAskedToLogin_android{"HasBeenAskedToLogin_an", false};
inline Stored<bool> isNewUser{"isNewUser", false};          // decided anew at every start
inline Stored<int> ReverseHintsLeft{"ReverseHintsLeft", 8}; // 0 once the player knows how to
inline Stored<bool> CheatModeON{"CheatModeON", false};
inline constexpr int CheatHitCount = 10; // taps that switch the cheat mode on

}
