/*
 * Sends named game events to the attribution service and writes its reports to the log. The static
 * one-argument TrackEvent puts a name at the end of a shared queue, and a routine on the handler
 * takes names from the front, one per pause, and passes them to the two-argument overload. That
 * one looks up the token, puts the service into offline mode when there is no connection, and
 * tracks at once. A second routine ends the offline mode when the connection is back.
 */
#include "services/adjust_event_handler.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/runtime.h"
#include "engine/net/http.h"
#include "platform/attribution.h"
#include "platform/settings.h"

SCENE_FIELDS(AdjustEventHandler, eventBuffering, sendInBackground, launchDeferredDeeplink)

using platform::Attribution, platform::AttributionReport;

namespace
{
constexpr float PauseBetweenEvents = 0.5f; // seconds

std::deque<std::string> queued; // names, the oldest first
void ForgetQueued() { queued.clear(); }
BEFORE_FIRST_SCENE(ForgetQueued)
}

void AdjustEventHandler::OnStart()
{
    auto& service = Attribution();
    // Each lambda copies the pointer to its literal, so the text is still valid when a report
    // comes long after this loop.
    for (auto [event, what] : {std::pair{&service.eventTracked, "event tracked"},
                               {&service.eventFailed, "event failed"},
                               {&service.sessionTracked, "session tracked"},
                               {&service.sessionFailed, "session failed"}})
        event->Add(this, [what](const AttributionReport& report) {
            log::Debug("attribution: {} {} {}: {}", what, report.eventToken, report.time, report.message);
        });
    service.attributed.Add(this, [](const std::string& network) { log::Debug("attribution: from {}", network); });
    service.Start({.appToken = platform::Settings().attribution.appToken,
                   .sendInBackground = sendInBackground,
                   .bufferEvents = eventBuffering,
                   .openDeferredLinks = launchDeferredDeeplink,
                   .region = "india"});
}

void AdjustEventHandler::TrackEvent(std::string eventName)
{
    queued.push_back(std::move(eventName));
    const auto handler = Instance();
    // One routine at a time keeps the spacing: three names queued together leave after about 0.5,
    // 1 and 1.5 seconds. Without a handler the name stays queued until a later call finds one.
    if (handler && !handler->sending.IsRunning()) handler->sending = handler->StartRoutine(handler->SendQueued());
}

void AdjustEventHandler::TrackEvent(std::string_view eventName,
                                    const std::map<std::string, std::string>& eventWithParameter)
{
    const std::string token = GetEventToken(eventName);
    if (token.empty()) return log::Error("attribution: no token for the event {}", eventName);
    if (!net::IsOnline())
    {
        // Must come before Track below, so that the service keeps this event.
        Attribution().SetOffline(true);
        const auto handler = Instance();
        if (handler && !handler->offline.IsRunning())
            handler->offline = handler->StartRoutine(handler->EndOfflineMode());
    }
    Attribution().Track(token, eventWithParameter);
}

std::string AdjustEventHandler::GetEventToken(std::string_view eventName)
{
    const auto& tokens = platform::Settings().attribution.events;
    const auto found = tokens.find(std::string(eventName));
    return found == tokens.end() ? "" : found->second;
}

Routine AdjustEventHandler::SendQueued()
{
    while (true)
    {
        // The pause comes before the check, so a name added just after the last one left still
        // waits its turn.
        co_await Seconds(PauseBetweenEvents);
        if (queued.empty()) co_return;
        TrackEvent(queued.front(), {});
        // Removed only now, because TrackEvent reads the name through a view into the queue. A
        // name without a token is dropped here too.
        queued.pop_front();
    }
}

// The service keeps events while it is offline, and needs to be told when they can leave.
Routine AdjustEventHandler::EndOfflineMode()
{
    while (!net::IsOnline()) co_await Seconds(PauseBetweenEvents);
    Attribution().SetOffline(false);
}
