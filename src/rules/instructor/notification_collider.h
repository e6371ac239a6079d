// Where the player drives through them, the instructor says something: about the sign ahead, or what comes next.
#pragma once

#include "framework/localisation/localisable.h"
#include "vehicle/drive/notice.h"

class NotificationCollider : public Component
{
    COMPONENT(NotificationCollider)

public:
    LocalisableText message; // its text, or a key
    Ref<Object> about;       // ahead: the sentence is over once the car has passed it. None: at the next goal
    bool DisableAfterUse = false;
    std::string Message; // in the player's language

private:
    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
};

// Says one of several, whichever comes.
class MultipleNotificationCollider : public Component
{
    COMPONENT(MultipleNotificationCollider)

public:
    std::vector<LocalisableText> message;
    bool DisableAfterUse = false;
    std::vector<std::string> Messages; // in the player's language

private:
    void OnCreate() override;
    void OnTriggerEnter(Collider& other) override;
};
