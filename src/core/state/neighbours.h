// What the game's state must know of the rooms above it. Each room gives its own answers, before the game begins:
//
//     ANSWERS(IsStoreOpen, IsOpen)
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
    // traffic/: the car's id that the template of an opponent carries; empty where it has none.
    std::string (*CarOfOpponent)(const Object& prefab) = [](const Object&) { return std::string(); };
    // ui/: the menu in which the levels of a chapter are chosen.
    void (*OpenMenuTab)(ChapterMode chapter) = [](ChapterMode) { scenes::Load("Campus_Menu"); };
    // levels/: the career's levels of a difficulty.
    LevelTally (*LevelsOfDifficulty)(CAMPUSDIFFICULTY difficulty) = [](CAMPUSDIFFICULTY) { return LevelTally(); };
    // economy/: a gift is there, or a video would bring one.
    bool (*IsFreeRewardAvailable)() = [] { return false; };
    bool (*IsMissionActive)() = [] { return false; };      // freedrive/
    int (*FareAfterRepair)() = [] { return 0; };           // freedrive/
    void (*FreeDriveLeft)() = [] {};                       // freedrive/: the player has to wait for the next one
    bool (*IsInterimNextPressed)() = [] { return false; }; // play/
    // ui/
    bool (*IsStoreOpen)() = [] { return false; };
    void (*OpenStore)(StorePreference tab) = [](StorePreference) {}; // over the screen that is open
    // services/
    void (*UnlockAchievement)(std::string_view id) = [](std::string_view id) {
        platform::GameServices().UnlockAchievement(id);
    };
};
inline Neighbours neighbours;

}

#define ANSWERS(question, answer)                                                                                      \
    [[maybe_unused]] static const bool answers##question = (KRVGameConstants::neighbours.question = answer, true);
