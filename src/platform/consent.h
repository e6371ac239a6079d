// Whether advertisers may follow the player from one app to the next. The player decides, once.
#pragma once

#include <functional>

namespace platform
{

enum class TrackingPermission {
    NotAsked,
    Restricted, // by the device, whatever the player wants
    Denied,
    Allowed
};

class ConsentService
{
public:
    virtual ~ConsentService() = default;

    virtual TrackingPermission Tracking() const = 0;
    // Asks a player who has not been asked yet. Answers in a later frame.
    virtual void AskForTracking(std::function<void(TrackingPermission)> done = {}) = 0;
};

ConsentService& Consent();

}
