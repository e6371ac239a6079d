#pragma once

#include "platform/consent.h"

#include <vector>

namespace platform
{

class LocalConsent : public ConsentService
{
public:
    TrackingPermission Tracking() const override;
    void AskForTracking(std::function<void(TrackingPermission)> done) override;

private:
    std::vector<std::function<void(TrackingPermission)>> asking; // while the question is open
};

}
