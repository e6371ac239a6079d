#include "older/freedrive/free_drive_revive_activated.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(FreeDriveReviveActivated, revivePopup)

void FreeDriveReviveActivated::OnEnable()
{
    if (!revivePopup && Owner().Parent()) revivePopup = Owner().Parent()->Get<FreeDriveRevivePopup>();
    if (revivePopup) revivePopup->Show();
}
