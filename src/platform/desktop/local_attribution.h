// The game is not advertised on a desktop: its events go into a journal.
#pragma once

#include "platform/attribution.h"
#include "platform/desktop/journal.h"

namespace platform
{

class LocalAttribution : public AttributionService
{
public:
    void Start(const AttributionSetup&) override;
    void Track(std::string_view eventToken, const std::map<std::string, std::string>& parameters) override;
    void SetOffline(bool) override {}
    void SetPushToken(std::string_view) override {}

private:
    void Add(nlohmann::ordered_json entry, AttributionReport report, Event<const AttributionReport&>& done,
             Event<const AttributionReport&>& failed);

    Journal journal{"attribution"};
};

}
