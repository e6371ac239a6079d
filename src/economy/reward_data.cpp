#include "economy/reward_data.h"

#include "engine/core/field_types.h"
#include "engine/net/untrusted_json.h"
#include "framework/localisation/global_localisation.h"
#include "services/video_countdown.h"
#include <nlohmann/json.hpp>

SCENE_FIELDS(FreeReward, rewardType, rewardAmount, videosRequired, interval, rewardDescription)
SCENE_OPERATIONS(FreeReward, Initialise)
SCENE_FIELDS(KeysRewardsData, groupValues)
SCENE_OPERATIONS(KeysRewardsData, Initialise)

namespace
{
// From outside: anything may stand there. What is no number leaves the amount as it is.
void Take(const Json& json, const std::string& key, Stored<int> amount)
{
    if (json.is_object() && json.contains(key) && json[key].is_number())
        amount = static_cast<int>(json[key].get<double>());
}
}

void FreeReward::Initialise(const std::string& text)
{
    const Json json = net::ParseUntrustedJson(text).value_or(nullptr);
    Take(json, "R", RewardAmount());
    Take(json, "V", VideosRequired());
    Take(json, "T", Interval());
}

std::string FreeReward::RewardDescription() const
{
    return GlobalLocalisation::FormatText(rewardDescription, {RewardAmount().Get()});
}

std::string FreeReward::VideoButtonDescription() const
{
    return counted::Text(VideosRemaining(), "ChapterUnlockPopup.FreeDriveWatchAdText");
}

Stored<int> KeysRewardsData::GroupReward(framework::Group group) const
{
    const auto index = static_cast<size_t>(group);
    return {fmt::format("group_{}_rewardAmount", index + 1), groupValues[index]};
}

Amount KeysRewardsData::GroupPrize(framework::Group group) const
{
    using enum PriceOptions;
    constexpr PriceOptions Currencies[]{BLUEPRINTS, KEYS, BLUEPRINTS, BLUEPRINTS, KEYS, KEYS,
                                        BLUEPRINTS, KEYS, KEYS,       BLUEPRINTS, KEYS, BLUEPRINTS};
    return {Currencies[static_cast<size_t>(group)], GroupReward(group)};
}

void KeysRewardsData::Initialise(const std::string& text)
{
    const Json json = net::ParseUntrustedJson(text).value_or(nullptr);
    for (size_t i = 0; i < groupValues.size(); ++i)
        Take(json, fmt::format("group{}", i + 1), GroupReward(static_cast<framework::Group>(i)));
}
