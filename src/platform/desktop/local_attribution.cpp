#include "platform/desktop/local_attribution.h"

#include "platform/later.h"

namespace platform
{

void LocalAttribution::Start(const AttributionSetup&)
{
    Add({{"session", "started"}}, {.message = "session started"}, sessionTracked, sessionFailed);
}

void LocalAttribution::Track(std::string_view eventToken, const std::map<std::string, std::string>& parameters)
{
    Add({{"event", eventToken}, {"parameters", parameters}},
        {.message = "event tracked", .eventToken = std::string(eventToken)}, eventTracked, eventFailed);
}

void LocalAttribution::Add(nlohmann::ordered_json entry, AttributionReport report,
                           Event<const AttributionReport&>& done, Event<const AttributionReport&>& failed)
{
    auto& outcome = journal.Add(std::move(entry)) ? done : failed;
    Later([&outcome, report] { outcome(report); });
}

}
