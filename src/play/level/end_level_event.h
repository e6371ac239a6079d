// The event that closes every level, "end_level". Each way out tells other things of it; they are put together from these
// groups, in the order of the calls.
//
//     EndLevelEvent().TestDrive().Revives().Customisation().Balances().Controls().Send("abandoned_pause_restart");
#pragma once

#include "services/firebase_helper.h"

class EndLevelEvent
{
public:
    EndLevelEvent();

    EndLevelEvent& TestDrive();     // only while one is under way
    EndLevelEvent& Revives();       // only where there were some
    EndLevelEvent& Customisation(); // what is fitted to the car
    EndLevelEvent& Balances();
    EndLevelEvent& Controls();
    void Send(const std::string& endReason);

private:
    AnalyticsEvent event;
};

// The level is begun anew, or left, before its end.
void CountAbandonedLevel(const std::string& endReason);
