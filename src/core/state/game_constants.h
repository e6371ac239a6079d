// What older versions counted and noted for all their screens. Today's game keeps it up to date for older scenes, which choose by it
// with a GameConditionDrive; itself, it reads only `currentScene` and `isReviveOn`. What a drive has brought stands in drive_result.h.
#pragma once

#include "framework/game/singleton.h"

class GameConstants : public SingletonPersistant<GameConstants>
{
    COMPONENT(GameConstants)

public:
    enum class Scenes { MAIN_MENU, LEVEL_SELECT, CAR_SELECT, MODE_SELECT, FREE, INTRO };

    static inline int signaldemage = 0; // rules broken in this level
    static inline int citydamage = 0;   // collisions of the player's car, in this run
    static inline int gamesPlayed = 0;  // drives, in this run
    // A car without health drives on. Nothing sets it: who goes on is asked first.
    static inline bool isReviveOn = false;

    // The menu that was open before this one, and the free drive that was chosen last. Menus in older/ set them, and its Snap writes
    // them into the log.
    static inline std::string fromScreen;
    static inline int themeNumber = 0;

    Scenes currentScene = Scenes::MAIN_MENU;
};

struct GameData
{
    static inline bool levelWon = false;    // ever, in this run
    static inline std::string reasonToLose; // "Time Up", once a drive has ended so
};
