// Show objects by how often the game, or its levels, have been played.
#pragma once

#include "framework/game/game_manager.h"
#include "framework/utilities/enable_disable_game_object.h"

namespace framework
{

template <int GameManager::*Plays>
class EnableFromPlays : public EnableDisableGameObject
{
public:
    int NumberOfLevels = 0; // or games; met from so many on

private:
    bool IsConditionMet() override
    {
        const GameManager* game = GameManager::Instance();
        return game && game->*Plays >= NumberOfLevels;
    }
};

template <int GameManager::*Plays>
class EnableEveryPlays : public EnableDisableGameObject
{
public:
    int Modulus = 0; // met at every multiple of it; 0: only before the first play

private:
    bool IsConditionMet() override
    {
        const GameManager* game = GameManager::Instance();
        return game && (Modulus ? game->*Plays % Modulus : game->*Plays) == 0;
    }
};

class EnableBasedUponNumberOfGamesPlayed final : public EnableFromPlays<&GameManager::TimesGamePlayed>
{
    COMPONENT(EnableBasedUponNumberOfGamesPlayed)
};
class EnableBasedUponNumberOfLevelsPlayed final : public EnableFromPlays<&GameManager::TimesLevelsPlayed>
{
    COMPONENT(EnableBasedUponNumberOfLevelsPlayed)
};
class EnableBasedUponModulusOfGamesPlayed final : public EnableEveryPlays<&GameManager::TimesGamePlayed>
{
    COMPONENT(EnableBasedUponModulusOfGamesPlayed)
};
class EnableBasedUponModulusOfLevelsPlayed final : public EnableEveryPlays<&GameManager::TimesLevelsPlayed>
{
    COMPONENT(EnableBasedUponModulusOfLevelsPlayed)
};

}
