// Actions that change what the player and the level in play have.
#pragma once

#include "framework/actions/game_action.h"

namespace engine
{
class Sound;
}

namespace framework
{

class GameActionChangeAmount : public GameAction
{
    SCENE_CLASS(GameActionChangeAmount)

public:
    int Amount = 1; // is added
};

class GameActionChangePlayerCoins : public GameActionChangeAmount
{
    SCENE_CLASS(GameActionChangePlayerCoins)
    void Execute() override;
};

class GameActionChangePlayerScore : public GameActionChangeAmount
{
    SCENE_CLASS(GameActionChangePlayerScore)
    void Execute() override;
};

class GameActionChangePlayerLives : public GameActionChangeAmount
{
    SCENE_CLASS(GameActionChangePlayerLives)

public:
    GameActionChangePlayerLives() { Amount = -1; }

private:
    void Execute() override;
};

class GameActionChangePlayerHealth : public GameAction
{
    SCENE_CLASS(GameActionChangePlayerHealth)

public:
    float Amount = -0.1f;

private:
    void Execute() override;
};

class GameActionChangeLevelCoins : public GameActionChangeAmount
{
    SCENE_CLASS(GameActionChangeLevelCoins)
    void Execute() override;
};

class GameActionChangeLevelScore : public GameActionChangeAmount
{
    SCENE_CLASS(GameActionChangeLevelScore)
    void Execute() override;
};

class GameActionWinStar : public GameAction
{
    SCENE_CLASS(GameActionWinStar)

public:
    int StarNumber = 1; // from 1

private:
    void Execute() override;
};

class GameActionWinLevel : public GameAction
{
    SCENE_CLASS(GameActionWinLevel)
    void Execute() override;
};

class GameActionLoseLevel : public GameAction
{
    SCENE_CLASS(GameActionLoseLevel)
    void Execute() override;
};

// As an effect, at the player's volume.
class GameActionPlayAudioClip : public GameAction
{
    SCENE_CLASS(GameActionPlayAudioClip)

public:
    Ref<Sound> AudioClip;

private:
    void Execute() override;
};

}
