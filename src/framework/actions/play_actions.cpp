#include "framework/actions/play_actions.h"

#include "engine/audio/audio.h"
#include "engine/core/log.h"
#include "framework/game/game_manager.h"
#include "framework/items/coin_wallet.h"
#include "framework/items/level.h"
#include "framework/items/level_manager.h"
#include "framework/items/player.h"

namespace framework
{

SCENE_FIELDS(GameActionChangePlayerCoins)
SCENE_FIELDS(GameActionChangePlayerScore)
SCENE_FIELDS(GameActionChangePlayerLives)
SCENE_FIELDS(GameActionChangeLevelCoins)
SCENE_FIELDS(GameActionChangeLevelScore)
SCENE_FIELDS(GameActionWinLevel)
SCENE_FIELDS(GameActionLoseLevel)
SCENE_FIELDS(GameActionChangeAmount, Amount)
SCENE_FIELDS(GameActionChangePlayerHealth, Amount)
SCENE_FIELDS(GameActionWinStar, StarNumber)
SCENE_FIELDS(GameActionPlayAudioClip, AudioClip)

void GameActionChangePlayerCoins::Execute() { coinWallet.UpdateCoinBalance(Amount); }

void GameActionChangePlayerScore::Execute()
{
    if (Player* player = SelectedOf<Player>()) player->AddPoints(Amount);
}

void GameActionChangePlayerLives::Execute()
{
    Player* player = SelectedOf<Player>();
    if (!player) return;
    log::Info("{} {}", player->Lives(), Amount);
    player->SetLives(player->Lives() + Amount);
    log::Info("{} {}", player->Lives(), Amount);
}

void GameActionChangePlayerHealth::Execute()
{
    if (Player* player = SelectedOf<Player>()) player->SetHealth(player->Health() + Amount);
}

void GameActionChangeLevelCoins::Execute()
{
    if (Level* level = SelectedOf<Level>()) level->AddCoins(Amount);
}

void GameActionChangeLevelScore::Execute()
{
    if (Level* level = SelectedOf<Level>()) level->AddPoints(Amount);
}

void GameActionWinStar::Execute()
{
    if (Level* level = SelectedOf<Level>()) level->StarWon(StarNumber, true);
}

void GameActionWinLevel::Execute()
{
    if (LevelManager* run = LevelManager::Instance()) run->GameOver(true);
}

void GameActionLoseLevel::Execute()
{
    if (LevelManager* run = LevelManager::Instance()) run->GameOver(false);
}

void GameActionPlayAudioClip::Execute()
{
    if (AudioClip && GameManager::IsActive()) GameManager::Instance()->PlayEffect(AudioClip);
}

}
