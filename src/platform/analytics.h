// What players do in the game, counted for the studio, and the log that goes with a crash report.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace platform
{

using AnalyticsValue = std::variant<std::string, int64_t, double>;

struct AnalyticsParameter
{
    std::string name;
    AnalyticsValue value;
};

class AnalyticsService
{
public:
    virtual ~AnalyticsService() = default;

    // Finds out whether the service can work on this device. Answers in a later frame with what is wrong, or
    // with an empty text.
    virtual void Start(std::function<void(std::string problem)> done) = 0;

    virtual void Log(std::string_view event, const std::vector<AnalyticsParameter>& parameters = {}) = 0;
    virtual void SetUserProperty(std::string_view name, std::string_view value) = 0;
    virtual void LogForCrash(std::string_view line) = 0;
};

AnalyticsService& Analytics();

}
