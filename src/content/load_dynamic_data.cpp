#include "content/load_dynamic_data.h"

#include "core/state/economy.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/net/http.h"
#include "services/firebase_remote_config.h"
#include <nlohmann/json.hpp>

SCENE_FIELDS(LoadDynamicData, isOnline)
SCENE_OPERATIONS(LoadDynamicData, LoadLevelData)

using namespace KRVGameConstants;

namespace
{

constexpr int LastLevel = 160, FirstRace = 161, LastRace = 200;

// Also of a text that holds one.
double NumberIn(const Json& object, const std::string& field, double otherwise = 0)
{
    const auto found = object.find(field);
    if (found == object.end()) return otherwise;
    if (found->is_string()) return std::strtod(found->get_ref<const std::string&>().c_str(), nullptr);
    return found->is_number() ? found->get<double>() : otherwise;
}

// One number of each level from first to last, also for a level that has none, so that the others keep their places.
template <class T>
void Keep(const Json& levels, int first, int last, const char* field, const std::string& key, T otherwise = 0)
{
    std::vector<T> numbers;
    for (int level = first; level <= last; ++level)
    {
        const auto found = levels.find(std::to_string(level));
        numbers.push_back(found == levels.end() ? otherwise : static_cast<T>(NumberIn(*found, field, otherwise)));
    }
    const Stored<std::vector<T>> stored{key, std::vector<T>(), Saves::Later};
    stored = numbers;
}

Json Parse(const std::string& text)
{
    Json levels = Json::parse(text, nullptr, false, true);
    if (!levels.is_object() && !text.empty()) log::Error("the level data is no JSON object");
    return levels.is_object() ? levels : Json::object();
}

std::string Packaged(const char* name)
{
    const auto* packaged = resources::Load<TextAsset>(name);
    return packaged ? packaged->text : "";
}

void LoadCampusData(const Json& levels)
{
    for (auto [field, key] : {std::pair("Star_1", "Career_star_1"), std::pair("Star_2", "Career_star_2"),
                              std::pair("Star_3", "Career_star_3"), std::pair("Rules", "Career_rules")})
        Keep<int>(levels, 1, LastLevel, field, key);
    Keep<float>(levels, 1, LastLevel, "Gift_Multiplier", "Career_gift_multiplier", 1);
    Keep<float>(levels, 1, LastLevel, "Earnings_Multiplier", "Career_multiplier", 1);
    for (int i = 0; i <= static_cast<int>(CAMPUSDIFFICULTY::EXPERT); ++i)
    {
        const std::string key = std::string(EnumName(static_cast<CAMPUSDIFFICULTY>(i))) + "_KeysReward";
        preferences::SetInt(key, static_cast<int>(NumberIn(levels, key)));
    }
}

void LoadMultiplayerData(const Json& races)
{
    Keep<float>(races, FirstRace, LastRace, "Player_Multiplier", "Challenge_player_multiplier", 1);
    Keep<float>(races, FirstRace, LastRace, "AI_Multiplier", "Challenge_ai_multiplier", 1);
    Keep<int>(races, FirstRace, LastRace, "Score_Target", "Challenge_score_target");
    Keep<int>(races, FirstRace, LastRace, "win_amount", "Challenge_win_amount");
}

}

void LoadDynamicData::LoadValuesOffline()
{
    CampusLevelData = Packaged("Career_level_data_1_1");
    MultiplayerLevelData = Packaged("Challenge_level_data_1_1");
    populateValues();
}

void LoadDynamicData::LoadLevelData()
{
    if (isOnline && isLevelDynamicDataLoaded) return;
    if (!isOnline || !net::IsOnline()) return LoadValuesOffline();
    populateValues();
    isLevelDynamicDataLoaded = true;
}

void LoadDynamicData::populateValues()
{
    const Json levels = Parse(CampusLevelData), races = Parse(MultiplayerLevelData);
    if (const auto version = static_cast<float>(NumberIn(levels, "Version"));
        !levels.empty() && version >= dynamicVersionCampus)
    {
        dynamicVersionCampus = version;
        LoadCampusData(levels);
    }
    if (!races.empty())
    {
        dynamicVersionMultiplayer = static_cast<float>(NumberIn(races, "Version"));
        LoadMultiplayerData(races);
    }
    preferences::Save();
}

void LoadDynamicData::OnEnable()
{
    if (KRVFirebaseRemoteConfig::isFirebaseRemoteDataFetched)
        GrantStartingBalances();
    else
        KRVFirebaseRemoteConfig::OnFirebaseRemoteDataFetched.Add(
            this, [this](const std::string&) { GrantStartingBalances(); });
}

void LoadDynamicData::GrantStartingBalances()
{
    static const Stored<bool> isOldPlayer{"YouAreOld", false}; // that it is there says it all
    if (isOldPlayer.IsSet()) return;
    const struct
    {
        int balance, amount;
        const Stored<int>& earned;
        void (*pay)(int);
    } gifts[] = {
        {ScoreManager::GetCoinBalance(), AdditionalGiveAwayCoins, CoinsEarned, ScoreManager::UpdateCoinBalance},
        {ScoreManager::GetBluePrintsBalance(), DefaultBPBalance, TotalBlueprintsEarned,
         ScoreManager::UpdateBluePrintBalance},
        {ScoreManager::GetKeysBalance(), DefaultKeyBalance, TotalKeysEarned, ScoreManager::UpdateKeysBalance},
    };
    for (const auto& gift : gifts)
        if (gift.balance <= 0)
        {
            gift.earned = gift.earned + gift.amount;
            gift.pay(gift.amount);
        }
    isOldPlayer = true;
}
