// What a kind of race costs and pays. The asset holds what holds at first; what was set from afar is stored and counts from
// then on.
#pragma once

#include "engine/core/assets.h"
#include "engine/storage/stored.h"

class RaceMode : public DataAsset
{
    SCENE_CLASS(RaceMode)

public:
    int coinsRequired = 0, videoCountRequired = 0, prizeValue = 0;

    int CoinsRequired() const { return Kept("_coinsRequired", coinsRequired); }
    int VideoCountRequired() const { return Kept("_videoCountRequired", videoCountRequired); }
    int PrizeValue() const { return Kept("_prizeValue", prizeValue); }

    void SetCoinsRequired(int coins) { Kept("_coinsRequired", coinsRequired) = coins; }
    void SetVideoCountRequired(int videos) { Kept("_videoCountRequired", videoCountRequired) = videos; }
    void SetPrizeValue(int coins) { Kept("_prizeValue", prizeValue) = coins; }

private:
    Stored<int> Kept(const char* what, int authored) const
    {
        return {path.substr(path.rfind('/') + 1) + what, authored}; // "RaceMode_1_prizeValue"
    }
};
