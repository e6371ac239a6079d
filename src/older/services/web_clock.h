// A clock on the web, which turning the device's own doesn't change.
#pragma once

#include "core/services/date_master.h"

// Takes the time from a clock on the web, so that turning the device's clock changes nothing.
class DateMaster_ : public SingletonPersistant<DateMaster_>
{
    COMPONENT(DateMaster_)

public:
    bool useWebClock = true;
    int maxRetries = 3;

    bool isInitialized() const { return initialized; }

private:
    void OnStart() override;
    Routine AskForTheTime();

    bool initialized = false;
    dates::Time currentDate;
};
