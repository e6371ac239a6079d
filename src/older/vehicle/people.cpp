/*
 * Offers Toggle to scenes, and logs the entry into an animation state while drive::IsFree() holds.
 */
#include "older/vehicle/people.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"

SCENE_OPERATIONS(YVBScripts::CharacterToggleMesh, Toggle)
SCENE_FIELDS(CharacterInGameSmb)

void CharacterInGameSmb::OnEnter(Animator&)
{
    if (drive::IsFree()) log::Info("State enter");
}
