#include "older/services/dynamic.h"

#include "core/state/device.h"
#include "core/state/remote_values.h"
#include "engine/core/field_types.h"
#include "engine/net/http.h"
#include "engine/net/untrusted_json.h"
#include "services/firebase_helper.h"

#include <charconv>

SCENE_OPERATIONS(KRVDynamic, LoadDynamicData)

namespace
{
// {"result": {"extras": {"remote_config_cache_seconds": 3600}}}, with a number or a text.
std::optional<int> CacheSeconds(const std::string& answer)
{
    const Json json = net::ParseUntrustedJson(answer).value_or(nullptr);
    static const Json::json_pointer place("/result/extras/remote_config_cache_seconds");
    if (!json.is_object() || !json.contains(place)) return {};
    const Json& value = json[place];
    const std::string text = value.is_string() ? value.get<std::string>() : value.dump();
    int seconds = 0;
    const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), seconds);
    if (problem != std::errc() || end != text.data() + text.size()) return {};
    return seconds;
}
}

Routine KRVDynamic::LoadDynamicData()
{
    if (!net::IsOnline()) co_return;
    const std::string address = KRVGameConstants::dynamicDataLink();
    KRVCrashLogging::Log("DynamicData Request: " + address);
    const net::Response answer = co_await net::Get(address);
    if (!answer) co_return KRVCrashLogging::Log(fmt::format("DynamicData Error: {}_{}", address, answer.error));
    KRVCrashLogging::Log("DynamicData Success: " + address);
    if (const auto seconds = CacheSeconds(answer.body)) KRVGameConstants::RemoteConfigCacheSeconds = *seconds;
}
