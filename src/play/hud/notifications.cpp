#include "play/hud/notifications.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(LowerNotificationSystem)
SCENE_OPERATIONS(LowerNotification, NotificationShowing, NotificationDone)
SCENE_OPERATIONS(HideNotification, HideNotificationPanel)

void LowerNotificationSystem::HoldBack(Tracked* owner, std::function<void()> notice)
{
    OnNotificationShown.Clear();
    OnNotificationShown.Add(owner, [this, notice = std::move(notice)] {
        OnNotificationShown.Clear(); // once
        notice();
    });
}

void LowerNotification::NotificationShowing()
{
    if (const auto system = LowerNotificationSystem::Instance()) system->isImportantNotificationShowing = true;
}

// What waits hears of it while the notice still counts as showing, and so comes with the next call: the first is made as the
// notice begins to fade, the second when it is gone.
void LowerNotification::NotificationDone()
{
    const auto system = LowerNotificationSystem::Instance();
    if (!system) return;
    system->OnNotificationShown();
    system->isImportantNotificationShowing = false;
}

void HideNotification::HideNotificationPanel()
{
    Owner().SetActive(false);
    if (auto* notification = Get<LowerNotification>()) notification->NotificationDone();
}
