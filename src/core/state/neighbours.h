// What the game's state must know of the rooms above it. Each room sets its own answers as the program starts:
//
//     [[maybe_unused]] const bool answers = (KRVGameConstants::neighbours.IsStoreOpen = &IsOpen, true);
//
// Until then there is nothing: no such car, no gift, no screen.
#pragma once

#include "core/state/modes.h"
#include "engine/core/scene.h"
#include "platform/game_services.h"

#include <optional>
#include <string>

namespace KRVGameConstants
{

struct LevelTally
{
    int won = 0, all = 0;
};

struct Neighbours
{
    // garage/: the category of a car of the catalogue.
    std::optional<VehicleCategory> (*CategoryOfCar)(const std::string& car) = [](const std::string&) {
        return std::optional<VehicleCategory>();
    };
    std::vector<std::string> (*CarIds)() = [] { return std::vector<std::string>(); }; // garage/: of the whole catalogue
    void (*LoadGarageData)() = [] {};         // garage/: builds the catalogue anew
    void (*DeleteAssetBundleCache)() = [] {}; // content/
    // traffic/: the car's id that the template of an opponent carries; empty where it has none.
    std::string (*CarOfOpponent)(const Object& prefab) = [](const Object&) { return std::string(); };
    // modes/: the selected level from its beginning, the one after it, and the menu in which the levels of a chapter are
    // chosen. Levels are counted from 1 within their chapter.
    void (*RestartLevel)() = [] { scenes::Load(scenes::Active()->name); };
    void (*LoadNextLevel)() = [] {};
    bool (*IsNextLevelUnlocked)() = [] { return false; };
    void (*LoadLevel)(int level, ChapterMode chapter) = [](int, ChapterMode) {};
    void (*SelectLevel)(ChapterMode chapter, int level) = [](ChapterMode, int) {};
    void (*OpenMenuTab)(ChapterMode chapter) = [](ChapterMode) { scenes::Load("Campus_Menu"); };
    // modes/: the career's levels of a difficulty.
    LevelTally (*LevelsOfDifficulty)(CAMPUSDIFFICULTY difficulty) = [](CAMPUSDIFFICULTY) { return LevelTally(); };
    int (*TakeOpenedRace)() = [] { return 0; }; // modes/: the race that the last win has opened, told once; 0: none
    // modes/, for saves of older versions
    void (*LockAllLevels)() = [] {};
    void (*CheckForChapterUnlockByLevel)() = [] {};
    void (*CalculateLevelProgress)() = [] {};
    int (*GetLastUnlockedLevel)(ChapterMode chapter) = [](ChapterMode) { return 0; };
    // economy/: a gift is there, or a video would bring one.
    bool (*IsFreeRewardAvailable)() = [] { return false; };
    bool (*IsMissionActive)() = [] { return false; };      // freedrive/
    bool (*IsInterimNextPressed)() = [] { return false; }; // play/
    bool (*IsStoreOpen)() = [] { return false; };          // ui/
    // services/
    void (*UnlockAchievement)(std::string_view id) = [](std::string_view id) {
        platform::GameServices().UnlockAchievement(id);
    };
};
inline Neighbours neighbours;

}
