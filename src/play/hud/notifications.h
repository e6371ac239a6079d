// The panels of the instructor tell the arbiter here how far they are: their animation decides how long a sentence stays.
#pragma once

#include "framework/game/newest.h"
#include "play/hud/speech.h"

class LowerNotificationSystem : public Newest<LowerNotificationSystem>
{
    COMPONENT(LowerNotificationSystem)

public:
    Speech speech;
};

class LowerNotification : public Component
{
    COMPONENT(LowerNotification)

public:
    void NotificationShowing(); // the next one waits until it has gone ...
    void NotificationDone();    // ... or comes at once
};

class HideNotification : public Component
{
    COMPONENT(HideNotification)

public:
    void HideNotificationPanel(); // whatever waits for it comes now
};
