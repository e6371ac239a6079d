#include "framework/items/game_helper.h"

#include "framework/game/game_manager.h"
#include "framework/items/level.h"
#include "framework/items/player.h"
#include "framework/items/world.h"
#include "framework/preferences/preferences_factory.h"

namespace framework::GameHelper
{

namespace
{
Level* NextLevel() { return GameManager::Instance()->Levels->GetNextItem(); }
World* NextWorld() { return GameManager::Instance()->Worlds->GetNextItem(); }

void Complete(GameItem* next)
{
    if (!next || !next->UnlockWithCompletion) return;
    next->IsUnlocked = true;
    next->UpdatePreferences();
}
}

bool IsUsingWorlds() { return !GameManager::Instance()->Worlds->Items.empty(); }

bool IsCurrentLevelLastInWorld() { return IsUsingWorlds() && !NextLevel(); }

bool IsCurrentLevelLastInGame() { return !NextLevel() && !NextWorld(); }

bool IsNextWorldUnlocked() { return NextWorld() && NextWorld()->IsUnlocked; }

void ProcessCurrentLevelComplete()
{
    if (Level* next = NextLevel()) PreferencesFactory::SetInt("Last_unlocked_lvl", next->Number);
    if (IsCurrentLevelLastInGame())
    {
        Player& player = *GameManager::Instance()->GetPlayer();
        player.SetIsGameWon(true);
        player.UpdatePreferences();
    }
    else if (IsCurrentLevelLastInWorld())
        Complete(NextWorld());
    else
        Complete(NextLevel());
    PreferencesFactory::Save();
}

}
