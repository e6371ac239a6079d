// The instructor speaks one sentence at a time. While an important one is on the screen, the next waits until it is done; of
// several that wait only the last is said.
//
// How long a notice stays is up to the animation of its panel, which calls these components as it ends.
#pragma once

#include "engine/core/event.h"
#include "framework/game/newest.h"

class LowerNotificationSystem : public Newest<LowerNotificationSystem>
{
    COMPONENT(LowerNotificationSystem)

public:
    bool isImportantNotificationShowing = false;
    Event<> OnNotificationShown; // a notice is done

    void HoldBack(Tracked* owner, std::function<void()> notice);
};

class LowerNotification : public Component
{
    COMPONENT(LowerNotification)

public:
    void NotificationShowing();
    void NotificationDone();
};

class HideNotification : public Component
{
    COMPONENT(HideNotification)

public:
    void HideNotificationPanel(); // whatever waits for it comes now
};
