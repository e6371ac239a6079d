// A kind of race that the player pays for: what it costs and pays, and where it is driven. The asset holds what holds at first;
// what was set from afar is stored and counts from then on.
#pragma once

#include "engine/core/assets.h"
#include "engine/storage/stored.h"
#include "framework/localisation/localisable.h"

// Races that are like each other: their levels, counted through the whole game.
struct LevelGroup
{
    std::vector<int> LevelList;

    int GetRandomLevel() const; // 0 where there is none
};

class RaceMode : public DataAsset
{
    SCENE_CLASS(RaceMode)

public:
    LocalisableText modeName;
    int coinsRequired = 0, videoCountRequired = 0, prizeValue = 0;
    std::vector<LevelGroup> levelGroups;

    std::string ModeName() const { return modeName.IsLocalisedWithNoKey() ? "" : modeName.GetValue(); }
    int CoinsRequired() const { return std::max(0, Kept("_coinsRequired", coinsRequired).Get()); }
    int VideoCountRequired() const { return Kept("_videoCountRequired", videoCountRequired); }
    int PrizeValue() const { return Kept("_prizeValue", prizeValue); }

    void SetCoinsRequired(int coins) { Kept("_coinsRequired", coinsRequired) = coins; }
    void SetVideoCountRequired(int videos) { Kept("_videoCountRequired", videoCountRequired) = videos; }
    void SetPrizeValue(int coins) { Kept("_prizeValue", prizeValue) = coins; }

    Stored<int> VideosRemaining() const { return Kept("_videosRemaining", VideoCountRequired()); } // until it opens
    // 1 from the payment until the race begins: whoever turns back before that, or is thrown out, enters for nothing.
    Stored<int> PaidEntries() const { return Kept("_paidEntries", 0); }
    int GetNextLevelNumber() const; // the race to offer, of another group than the one before

private:
    Stored<int> Kept(const char* what, int authored) const
    {
        return {path.substr(path.rfind('/') + 1) + what, authored}; // "RaceMode_1_prizeValue"
    }
};
