// Counts by name, from a data asset or from outside: {"data": [{"key": "videos_count", "count": 2}, ...]}.
#pragma once

#include "engine/core/assets.h"

struct RewardUnlockData
{
    std::string key;
    int count = 0;
};

class RewardUnlockConfigSO : public DataAsset
{
    SCENE_CLASS(RewardUnlockConfigSO)

public:
    std::vector<RewardUnlockData> data;

    void Init(const std::string& json);          // what can't be read changes nothing
    int CountForKey(std::string_view key) const; // 0: there is no such key
};
