#include "play/hud/notifications.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(LowerNotificationSystem)
SCENE_OPERATIONS(LowerNotification, NotificationShowing, NotificationDone)
SCENE_OPERATIONS(HideNotification, HideNotificationPanel)

void LowerNotification::NotificationShowing()
{
    if (const auto system = LowerNotificationSystem::Instance()) system->speech.SetImportant(true);
}

void LowerNotification::NotificationDone()
{
    if (const auto system = LowerNotificationSystem::Instance()) system->speech.SetImportant(false);
}

void HideNotification::HideNotificationPanel()
{
    Owner().SetActive(false);
    if (const auto system = LowerNotificationSystem::Instance()) system->speech.End();
}
