// Tells the services that advertise the game which of their players came, and how far they got.
#pragma once

#include "engine/core/event.h"

#include <map>
#include <string>
#include <string_view>

namespace platform
{

struct AttributionSetup
{
    std::string appToken;
    bool production = true;
    bool sendInBackground = false;
    bool bufferEvents = false;
    bool openDeferredLinks = true;
    std::string region; // whose servers take the events; empty for the usual ones
};

// What the service says about an event or a session.
struct AttributionReport
{
    std::string message, eventToken, time;
    bool willRetry = false;
};

class AttributionService
{
public:
    virtual ~AttributionService() = default;

    virtual void Start(const AttributionSetup& setup) = 0;
    virtual void Track(std::string_view eventToken, const std::map<std::string, std::string>& parameters = {}) = 0;
    virtual void SetOffline(bool offline) = 0; // events are kept until it is online again
    virtual void SetPushToken(std::string_view token) = 0;

    // In a later frame than the call.
    Event<const AttributionReport&> eventTracked, eventFailed, sessionTracked, sessionFailed;
    Event<std::string> attributed; // the network that the player came from
};

AttributionService& Attribution();

}
