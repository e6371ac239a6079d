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
template <class T>
bool IsLastSelected(const GameItemManager<T>& items)
{
    return items.Selected() && !items.GetNextItem();
}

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

bool IsCurrentLevelLastInWorld() { return IsUsingWorlds() && IsLastSelected(*GameManager::Instance()->Levels); }

bool IsCurrentLevelLastInGame()
{
    const GameManager& game = *GameManager::Instance();
    return IsLastSelected(*game.Levels) && (!IsUsingWorlds() || IsLastSelected(*game.Worlds));
}

bool IsNextWorldUnlocked() { return NextWorld() && NextWorld()->IsUnlocked; }

void ProcessCurrentLevelComplete()
{
    const PreferencesFactory::Together together;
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
}

}
