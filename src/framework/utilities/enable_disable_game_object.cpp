#include "framework/utilities/enable_disable_game_object.h"

#include "engine/core/field_types.h"
#include "framework/preferences/preferences_factory.h"

namespace framework
{

SCENE_FIELDS(EnableDisableGameObject, ConditionMetGameObject, ConditionNotMetGameObject)
SCENE_FIELDS(EnableBasedUponFlag, Key)
SCENE_OPERATIONS(EnableBasedUponFlag, SetFlag, ClearFlag)

void EnableBasedUponFlag::SetFlag() { PreferencesFactory::SetFlag(Key); }
void EnableBasedUponFlag::ClearFlag() { PreferencesFactory::ClearFlag(Key); }
bool EnableBasedUponFlag::IsConditionMet() { return PreferencesFactory::IsFlagSet(Key); }

}
