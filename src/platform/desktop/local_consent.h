#pragma once

#include "platform/consent.h"

namespace platform
{

class LocalConsent : public ConsentService
{
public:
    TrackingPermission Tracking() const override;
    void AskForTracking(std::function<void(TrackingPermission)> done) override;
};

}
