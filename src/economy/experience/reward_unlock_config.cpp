#include "economy/experience/reward_unlock_config.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/net/untrusted_json.h"

#include <nlohmann/json.hpp>

SCENE_FIELDS(RewardUnlockData, key, count)
SCENE_FIELDS(RewardUnlockConfigSO, data)

void RewardUnlockConfigSO::Init(const std::string& json)
{
    const Json config = net::ParseUntrustedJson(json).value_or(nullptr);
    const auto entries = config.is_object() ? config.find("data") : config.end();
    if (!config.is_object() || entries == config.end() || !entries->is_array())
        return log::Warning("these are no counts: {}", json);
    data.clear();
    for (const Json& entry : *entries)
        if (entry.is_object()) try
            {
                data.push_back({entry.value("key", ""), entry.value("count", 0)});
            }
            catch (const Json::exception& problem)
            {
                log::Warning("a count is left out: {}", problem.what());
            }
}

int RewardUnlockConfigSO::CountForKey(std::string_view key) const
{
    const auto found = std::ranges::find(data, key, &RewardUnlockData::key);
    return found == data.end() ? 0 : found->count;
}
