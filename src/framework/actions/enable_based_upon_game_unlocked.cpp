#include "framework/actions/enable_based_upon_game_unlocked.h"

#include "engine/core/field_types.h"

namespace framework
{

SCENE_FIELDS(EnableBasedUponGameUnlocked, ConditionMetGameObject, ConditionNotMetGameObject)

void EnableBasedUponGameUnlocked::OnStart()
{
    Show(GameManager::IsActive() && GameManager::Instance()->IsUnlocked());
    EnableDisableGameObjectMessaging::OnStart();
}

}
