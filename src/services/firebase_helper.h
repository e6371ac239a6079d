// Statistics: what players do in the game, and the log that goes with a crash report. Whatever is told before
// the service is ready waits for it (firebase_initialize.h).
//
//     AnalyticsEvent("car_select").With("car_name", name).With("car_no", 3).Send();
//
// The service takes an event whole, while the game tells it one parameter at a time: an event is gathered until a
// call says that it is complete, or until the next event begins.
#pragma once

#include "platform/analytics.h"

#include <string>
#include <string_view>
#include <vector>

namespace KRVFirebaseHelper
{

using platform::AnalyticsValue;

// One parameter of the event. A call that begins an event while another is open sends that one and leaves its own
// open, whatever `sendTrigger` says.
void LogFireBaseEvent(std::string eventCategory, std::string eventAction, AnalyticsValue eventLabel,
                      bool sendTrigger = false);
void LogFireBaseEvent(std::string eventCategory); // without parameters, whatever is open
// A whole event from names and values in turn. Names are written the service's way: " Car Name" is "car_name".
void LogFirebaseEvent(std::string_view evtName, const std::vector<std::string>& parameters);

void UserProperty(std::string name, std::string property);

}

namespace KRVCrashLogging
{
void Log(std::string_view message);
}

// An event with its parameters in the order in which they are given.
class AnalyticsEvent
{
public:
    explicit AnalyticsEvent(std::string name) : name(std::move(name)) {}

    AnalyticsEvent& With(std::string parameter, platform::AnalyticsValue value);
    // Leaves out an empty text, and a number that is not above 0.
    AnalyticsEvent& WithAny(std::string parameter, std::string text);
    AnalyticsEvent& WithAny(std::string parameter, int number);

    void Send();
    void SendWithNext(); // it goes when another event begins

private:
    void Tell(bool complete);

    std::string name;
    std::vector<platform::AnalyticsParameter> parameters;
};
