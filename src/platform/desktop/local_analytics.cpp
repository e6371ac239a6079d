#include "platform/desktop/local_analytics.h"

#include "platform/later.h"

namespace platform
{

void LocalAnalytics::Start(std::function<void(std::string)> done) { AnswerLater(done, std::string()); }

void LocalAnalytics::Log(std::string_view event, const std::vector<AnalyticsParameter>& parameters)
{
    auto list = nlohmann::ordered_json::array(); // a name may come twice
    for (const AnalyticsParameter& parameter : parameters)
        std::visit([&](auto& value) { list.push_back({{parameter.name, value}}); }, parameter.value);
    events.Add({{"event", event}, {"parameters", list}});
}

void LocalAnalytics::SetUserProperty(std::string_view name, std::string_view value)
{
    events.Add({{"user", name}, {"value", value}});
}

void LocalAnalytics::LogForCrash(std::string_view line) { crashes.Add({{"line", line}}); }

}
