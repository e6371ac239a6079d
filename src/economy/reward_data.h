// What the store gives for videos, and what groups of levels pay. The assets hold what holds at first; what was set from
// afar is stored and counts from then on.
#pragma once

#include "core/state/modes.h"
#include "economy/currency.h"
#include "economy/gifts/kept_wait.h"
#include "engine/core/assets.h"
#include "engine/storage/stored.h"

// One offer of the store: FreeRewardData/FreeReward_KEYS and FreeReward_BLUEPRINTS.
class FreeReward : public DataAsset
{
    SCENE_CLASS(FreeReward)

public:
    PriceOptions rewardType = PriceOptions::KEYS;
    int rewardAmount = 0, videosRequired = 0;
    int interval = 0;              // minutes until the next one
    std::string rewardDescription; // key of a text with the amount

    Stored<int> RewardAmount() const { return Kept("_rewardAmount", rewardAmount); }
    Stored<int> VideosRequired() const { return Kept("_videosRequired", videosRequired); }
    Stored<int> Interval() const { return Kept("_interval", interval); }
    Stored<int> VideosRemaining() const { return Kept("_videosRemaining", VideosRequired()); }

    // It rests after it was given.
    KeptWait Rest() const { return {Key("_isTimerActive"), Key("_startTime")}; }
    RewardSystem::Wait RestLeft() const { return Rest().Left(std::chrono::minutes(Interval())); }
    bool IsThere() const { return RestLeft() <= RewardSystem::Wait{}; }

    std::string RewardDescription() const;
    std::string VideoButtonDescription() const;

    // {"R": amount, "V": videos, "T": minutes}; what is missing stays.
    void Initialise(const std::string& json);

private:
    std::string Key(const char* what) const { return "FreeReward_" + std::string(EnumName(rewardType)) + what; }
    Stored<int> Kept(const char* what, int authored) const { return {Key(what), authored}; }
};

// For the last level of each group of levels: FreeRewardData/KeysRewardData.
class KeysRewardsData : public DataAsset
{
    SCENE_CLASS(KeysRewardsData)

public:
    std::array<int, 12> groupValues{};

    Stored<int> GroupReward(framework::Group group) const;
    Amount GroupPrize(framework::Group group) const; // blueprints or keys, as many
    void Initialise(const std::string& json);        // {"group1": amount, ..., "group12": amount}
};
