// What buttons of the older screens do. Many do the same for another scene or popup, so that a screen lists them by the names
// that scenes call:
//
//     LoadsScene BackButton{"ChapterSelect"};
//
//     Ref<Object> fogLockedPopUp, fogUnlockedPopUp, fogCongratsPopUp;
//     UnlocksMode FogUnlocked{"IsFogUnlocked", fogLockedPopUp, fogUnlockedPopUp, fogCongratsPopUp};
//     HidesPopup FogLaterLocked{fogLockedPopUp}, FogLater{fogUnlockedPopUp}, FogCongratsLater{fogCongratsPopUp};
//     ...
//     SCENE_OPERATIONS(LevelSelect, BackButton, FogUnlocked, FogLaterLocked, FogLater, FogCongratsLater)
#pragma once

#include "engine/core/scene.h"
#include "engine/storage/stored.h"
#include "levels/show.h"

struct LoadsScene
{
    const char* scene;
    void operator()() const { scenes::Load(scene); }
};

// Over the screen that is open.
struct AddsScene
{
    const char* scene;
    void operator()() const { scenes::Add(scene); }
};

struct HidesPopup
{
    const Ref<Object>& popup;
    void operator()() const { Show(popup, false); }
};

// A mode has a popup while it is locked, one once it may be opened, and one that congratulates. It takes no coins.
struct UnlocksMode
{
    const char* key;
    const Ref<Object>&locked, &unlocked, &congrats;

    void operator()() const
    {
        Stored<bool>(key, false) = true;
        HideAll();
        Show(congrats, true);
    }
    void HideAll() const
    {
        for (const auto* popup : {&locked, &unlocked, &congrats}) Show(*popup, false);
    }
};
