// Tells the services that advertise the game how far their players have come.
//
//     AdjustEventHandler::TrackEvent("unlock_item");
//
// Events are named; the settings know their tokens. They leave one at a time, half a second apart.
#pragma once

#include "framework/game/singleton.h"

#include <map>
#include <string>
#include <string_view>

class AdjustEventHandler : public SingletonPersistant<AdjustEventHandler>
{
    COMPONENT(AdjustEventHandler)

public:
    bool eventBuffering = false, sendInBackground = false;
    bool launchDeferredDeeplink = true; // the first start after an installation from a link leads on to where it points

    static void TrackEvent(std::string eventName);
    // At once, with what its partner is to know.
    static void TrackEvent(std::string_view eventName, const std::map<std::string, std::string>& eventWithParameter);
    static std::string GetEventToken(std::string_view eventName); // empty for an unknown one

private:
    void OnStart() override;
    Routine SendQueued();
    Routine EndOfflineMode();

    RoutineHandle sending, offline;
};
