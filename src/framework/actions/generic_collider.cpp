#include "framework/actions/generic_collider.h"

#include "engine/audio/audio.h"
#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"
#include "framework/items/coin_wallet.h"
#include "framework/items/level.h"
#include "framework/items/level_manager.h"
#include "framework/items/player.h"

namespace framework
{

using ColliderData = GenericCollider::TriggerData;
SCENE_FIELDS(ColliderData, InstantiatePrefab, AddPooledItem, AudioClip, EnableGameObjects, DisableGameObjects, Callback)
SCENE_FIELDS(GenericCollider, Enter, Within, Exit)
SCENE_FIELDS(CoinCollider, CoinChange, ChangePlayerCoins, ChangeLevelCoins)
SCENE_FIELDS(PointsCollider, PointsChange, ChangePlayerPoints, ChangeLevelPoints)
SCENE_FIELDS(HealthCollider, HealthChange)
SCENE_FIELDS(StarCollider, StarNumber)
SCENE_FIELDS(WinLevelCollider, ShowDialogDelay)
SCENE_FIELDS(LoseLevelCollider, ShowDialogDelay)

void GenericCollider::OnCreate()
{
    log::Warning("{}: All old colliders are replaced in favour of the new, more powerful, Game Collider (Add "
                 "Component | Strovia | Game Structure | Game Collider) and will in the future be removed. "
                 "Please convert your game to use this new component.",
                 Owner().name);
}

bool GenericCollider::Run(Phase phase, Object& other)
{
    const TriggerData& data = phase == Phase::Enter ? Enter : phase == Phase::Within ? Within : Exit;
    if (data.InstantiatePrefab) Instantiate(*data.InstantiatePrefab, Owner().Position(), {1, 0, 0, 0});
    if (data.AudioClip && GameManager::IsActive()) GameManager::Instance()->PlayEffect(data.AudioClip);
    for (auto& object : data.EnableGameObjects)
        if (object) object->SetActive(true);
    for (auto& object : data.DisableGameObjects)
        if (object) object->SetActive(false);
    data.Callback(&other);
    if (phase != Phase::Exit) Affect();
    return true;
}

void CoinCollider::Affect()
{
    if (ChangePlayerCoins) coinWallet.UpdateCoinBalance(CoinChange);
    if (Level* level = SelectedOf<Level>(); level && ChangeLevelCoins) level->AddCoins(CoinChange);
}

void PointsCollider::Affect()
{
    if (Player* player = SelectedOf<Player>(); player && ChangePlayerPoints) player->AddPoints(PointsChange);
    if (Level* level = SelectedOf<Level>(); level && ChangeLevelPoints) level->AddPoints(PointsChange);
}

void HealthCollider::Affect()
{
    if (Player* player = SelectedOf<Player>()) player->SetHealth(player->Health() + HealthChange);
}

void StarCollider::Affect()
{
    if (Level* level = SelectedOf<Level>()) level->StarWon(StarNumber, true);
}

void WinLevelCollider::Affect()
{
    if (LevelManager* run = LevelManager::Instance()) run->GameOver(true, ShowDialogDelay);
}

void LoseLevelCollider::Affect()
{
    if (LevelManager* run = LevelManager::Instance()) run->GameOver(false, ShowDialogDelay);
}

}
