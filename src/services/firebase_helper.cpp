#include "services/firebase_helper.h"

#include "core/state/device.h"
#include "engine/core/runtime.h"
#include "engine/core/text.h"
#include "platform/device_info.h"
#include "services/firebase_initialize.h"

using platform::Analytics, platform::AnalyticsParameter;

namespace
{
struct OpenEvent
{
    std::string name; // empty: none is open
    std::vector<AnalyticsParameter> parameters;
} open;

void SendOpen()
{
    Analytics().Log(open.name, open.parameters);
    open = {};
}

void ForgetOpen() { open = {}; }
BEFORE_FIRST_SCENE(ForgetOpen)

std::string ServiceName(std::string_view name) { return text::Replace(text::ToLower(text::Trim(name)), " ", "_"); }
}

namespace KRVFirebaseHelper
{

void LogFireBaseEvent(std::string eventCategory, std::string eventAction, AnalyticsValue eventLabel, bool sendTrigger)
{
    KRVFirebaseInitialize::WhenReady([=] {
        const bool endsAnother = !open.name.empty() && open.name != eventCategory;
        if (endsAnother) SendOpen();
        open.name = eventCategory;
        open.parameters.push_back({eventAction, eventLabel});
        if (sendTrigger && !endsAnother) SendOpen();
    });
}

void LogFireBaseEvent(std::string eventCategory)
{
    KRVFirebaseInitialize::WhenReady([=] { Analytics().Log(eventCategory); });
}

void LogFirebaseEvent(std::string_view evtName, const std::vector<std::string>& parameters)
{
    std::vector<AnalyticsParameter> named;
    for (size_t i = 0; i + 1 < parameters.size(); i += 2)
        named.push_back({ServiceName(parameters[i]), parameters[i + 1]});
    KRVFirebaseInitialize::WhenReady([name = ServiceName(evtName), named] { Analytics().Log(name, named); });
}

void UserProperty(std::string name, std::string property)
{
    KRVFirebaseInitialize::WhenReady([=] { Analytics().SetUserProperty(name, property); });
}

}

void KRVCrashLogging::Log(std::string_view message)
{
    KRVFirebaseInitialize::WhenReady(
        [line = fmt::format("DEVICE: {}_VERSION: {}_{}", platform::Device().model, KRVGameConstants::Version,
                            message)] { Analytics().LogForCrash(line); });
}

AnalyticsEvent& AnalyticsEvent::With(std::string parameter, platform::AnalyticsValue value)
{
    parameters.push_back({std::move(parameter), std::move(value)});
    return *this;
}
AnalyticsEvent& AnalyticsEvent::WithAny(std::string parameter, std::string text)
{
    return text.empty() ? *this : With(std::move(parameter), std::move(text));
}
AnalyticsEvent& AnalyticsEvent::WithAny(std::string parameter, int number)
{
    return number > 0 ? With(std::move(parameter), number) : *this;
}

void AnalyticsEvent::Tell(bool complete)
{
    for (const AnalyticsParameter& parameter : parameters)
        KRVFirebaseHelper::LogFireBaseEvent(name, parameter.name, parameter.value,
                                            complete && &parameter == &parameters.back());
}
void AnalyticsEvent::Send() { Tell(true); }
void AnalyticsEvent::SendWithNext() { Tell(false); }
