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

    EndLevelEvent& TestDrive(const std::string& source = ""); // only while one is under way
    // How it ended, and what it paid; then what the player has now, and how the drive was.
    EndLevelEvent& Result(const std::string& endReason, int coins);
    EndLevelEvent& Progress();
    EndLevelEvent& Revives();       // only where there were some
    EndLevelEvent& Customisation(); // what is fitted to the car
    EndLevelEvent& Balances();
    EndLevelEvent& Controls();
    EndLevelEvent& With(std::string parameter, platform::AnalyticsValue value);
    void Send() { event.Send(); }
    void Send(const std::string& endReason) { With("end_reason", endReason).Send(); }

private:
    AnalyticsEvent event;
};

const char* LossReason();

// The level is begun anew, or left, before its end.
void CountAbandonedLevel(const std::string& endReason);
// Its passenger too, where there is one.
void CountAbandonedRide(const std::string& reason);
