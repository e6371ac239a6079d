// Events stay on the player's device, in a journal.
#pragma once

#include "platform/analytics.h"
#include "platform/desktop/journal.h"

namespace platform
{

class LocalAnalytics : public AnalyticsService
{
public:
    void Start(std::function<void(std::string)> done) override;
    void Log(std::string_view event, const std::vector<AnalyticsParameter>& parameters) override;
    void SetUserProperty(std::string_view name, std::string_view value) override;
    void LogForCrash(std::string_view line) override;

private:
    Journal events{"analytics"}, crashes{"crashes"};
};

}
