// Counters of the running level that the rules share, and how the last level ended.
#pragma once

#include "framework/game/singleton.h"

class GameConstants : public SingletonPersistant<GameConstants>
{
    COMPONENT(GameConstants)

public:
    enum class Scenes { MAIN_MENU, LEVEL_SELECT, CAR_SELECT, MODE_SELECT, FREE, INTRO };

    static inline int signaldemage = 0; // rules broken in this level
    static inline int citydamage = 0;   // collisions of the player's car
    static inline int gamesPlayed = 0;
    static constexpr bool isReviveOn = false;

    Scenes currentScene = Scenes::MAIN_MENU;
};

struct GameData
{
    static inline bool levelWon = false;
    static inline std::string reasonToLose;
};
