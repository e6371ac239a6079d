// Greets the player once per start of the game: what the device can show, which day of play it is, whether the player is new.
#pragma once

#include "engine/core/component.h"

class MainController : public Component
{
    COMPONENT(MainController)

public:
    // Older scenes call these, and nothing follows.
    void TotalStarCalculator() {}
    void OnNotificationReceived() {}
    void localNotificationWasReceivedEvent() {}

private:
    void OnCreate() override;
    void OnStart() override;
    void Initialise();
};
