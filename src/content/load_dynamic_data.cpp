#include "content/load_dynamic_data.h"

#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/net/http.h"
#include "engine/net/untrusted_json.h"
#include "services/firebase_helper.h"
#include "services/firebase_remote_config.h"
#include <nlohmann/json.hpp>

SCENE_FIELDS(LoadDynamicData, isOnline)
SCENE_OPERATIONS(LoadDynamicData, LoadLevelData, LoadValuesOnline_CDN)

using namespace KRVGameConstants;
using framework::MinMax;

namespace
{

// A number that each level has: its name in the level data, and the key under which the store keeps those of all levels.
struct Column
{
    const char *field, *key;
    bool isWhole = true;
    float otherwise = 0; // for a level that has none, so that the others keep their places
};
constexpr Column OfLessons[]{{"Star_1", "Career_star_1"},
                             {"Star_2", "Career_star_2"},
                             {"Star_3", "Career_star_3"},
                             {"Rules", "Career_rules"},
                             {"Gift_Multiplier", "Career_gift_multiplier", false, 1},
                             {"Earnings_Multiplier", "Career_multiplier", false, 1}};
constexpr Column OfRaces[]{{"Player_Multiplier", "Challenge_player_multiplier", false, 1},
                           {"AI_Multiplier", "Challenge_ai_multiplier", false, 1},
                           {"Score_Target", "Challenge_score_target"},
                           {"win_amount", "Challenge_win_amount"}};

// Also of a text that holds one.
std::optional<double> NumberIn(const Json& object, const std::string& field)
{
    const auto found = object.find(field);
    if (found == object.end()) return {};
    if (found->is_number()) return found->get<double>();
    if (!found->is_string()) return {};
    const std::string& text = found->get_ref<const std::string&>();
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    return !text.empty() && !*end ? std::optional(number) : std::nullopt;
}

template <class T>
void Keep(const Json& levels, MinMax numbers, const Column& column)
{
    std::vector<T> values;
    for (int level = numbers.Min; level <= numbers.Max; ++level)
    {
        const auto found = levels.find(std::to_string(level));
        const auto number = found == levels.end() ? std::nullopt : NumberIn(*found, column.field);
        values.push_back(static_cast<T>(number.value_or(column.otherwise)));
    }
    Stored<std::vector<T>>{column.key, std::vector<T>(), Saves::Later} = values;
}

// What is paid in keys once all of it is done: each difficulty, and the lessons of two kinds.
std::vector<std::string> RewardKeys()
{
    std::vector<std::string> keys{"Extreme_KeysReward", "Night_KeysReward"};
    for (int i = 0; i <= static_cast<int>(CAMPUSDIFFICULTY::EXPERT); ++i)
        keys.push_back(std::string(EnumName(static_cast<CAMPUSDIFFICULTY>(i))) + "_KeysReward");
    return keys;
}

// Names what the game would read past.
void Check(const char* file, const Json& levels, MinMax numbers, std::span<const Column> columns)
{
    FieldReader reader(file);
    const auto expect = [&](const Json& object, const std::string& name, const std::vector<std::string>& known) {
        FieldReader::Inside inside(reader, name);
        if (!std::ranges::count(known, name))
            reader.MissingField(name, known);
        else if (!NumberIn(object, name))
            reader.Problem("expected a number");
    };
    std::vector<std::string> fields, others = RewardKeys();
    others.push_back("Version");
    std::ranges::transform(columns, std::back_inserter(fields), &Column::field);
    for (auto& [name, level] : levels.items())
    {
        const int number = std::atoi(name.c_str());
        if (std::to_string(number) != name)
        {
            expect(levels, name, others);
            continue;
        }
        FieldReader::Inside inside(reader, std::string_view(name));
        if (!numbers.IsWithinRange(number))
            reader.Problem(fmt::format("there is no such level, only {} to {}", numbers.Min, numbers.Max));
        else if (!level.is_object())
            reader.Problem("expected an object with the numbers of the level");
        else
            for (auto& [field, value] : level.items()) expect(level, field, fields);
    }
}

void KeepAll(const char* file, const Json& levels, ChapterMode chapter, std::span<const Column> columns)
{
    const MinMax numbers = LevelNumbers(chapter);
    Check(file, levels, numbers, columns);
    for (const Column& column : columns)
        column.isWhole ? Keep<int>(levels, numbers, column) : Keep<float>(levels, numbers, column);
}

Json Parse(const char* file, const std::string& text)
{
    if (text.empty()) return Json::object();
    std::string problem = "expected an object with a level under each number";
    if (const auto levels = net::ParseUntrustedJson(text, &problem); levels && levels->is_object()) return *levels;
    log::Error("{}: {}", file, problem);
    return Json::object();
}

constexpr const char *Lessons = "Career_level_data_1_1", *Races = "Challenge_level_data_1_1";

std::string Packaged(const char* name)
{
    const auto* packaged = resources::Load<TextAsset>(name);
    return packaged ? packaged->text : "";
}

}

void LoadDynamicData::LoadValuesOffline()
{
    CampusLevelData = Packaged(Lessons);
    MultiplayerLevelData = Packaged(Races);
    populateValues();
}

void LoadDynamicData::LoadLevelData()
{
    if (isOnline && isLevelDynamicDataLoaded) return;
    if (isOnline && net::IsOnline()) return LoadValuesOnline();
    LoadValuesOffline();
}

void LoadDynamicData::LoadValuesOnline()
{
    populateValues();
    isLevelDynamicDataLoaded = true;
}

void LoadDynamicData::LoadValuesOnline_CDN()
{
    GetJsonStringOnline(CampusLevelDataURL, Lessons, CampusLevelData);
    GetJsonStringOnline(MultiplayerLevelDataURL, Races, MultiplayerLevelData);
}

void LoadDynamicData::GetJsonStringOnline(const std::string& url, const char* packaged, std::string& text)
{
    constexpr float Patience = 60; // seconds
    if (!net::IsSafe(url)) return; // or the game has no content network
    KRVCrashLogging::Log("LevelData Request: " + url);
    net::Get(url, Patience, [self = Ref(this), url, packaged, &text](const net::Response& answer) {
        if (!self) return;
        const bool isUsable = answer && !Parse(packaged, answer.body).empty();
        text = isUsable ? answer.body : Packaged(packaged);
        KRVCrashLogging::Log(isUsable ? "LevelData Success: " + url
                                      : "LevelData Error: " + url + "_" + std::to_string(answer.status));
        populateValues();
        isLevelDynamicDataLoaded = true;
    });
}

void LoadDynamicData::populateValues()
{
    const preferences::Together numbers;
    const Json levels = Parse(Lessons, CampusLevelData), races = Parse(Races, MultiplayerLevelData);
    if (const auto version = static_cast<float>(NumberIn(levels, "Version").value_or(0));
        !levels.empty() && version >= dynamicVersionCampus)
    {
        dynamicVersionCampus = version;
        KeepAll(Lessons, levels, ChapterMode::Career, OfLessons);
        for (const std::string& key : RewardKeys())
            preferences::SetInt(key, static_cast<int>(NumberIn(levels, key).value_or(0)));
    }
    if (!races.empty())
    {
        dynamicVersionMultiplayer = static_cast<float>(NumberIn(races, "Version").value_or(0));
        KeepAll(Races, races, ChapterMode::Challenge, OfRaces);
    }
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
    static Stored<bool> isOldPlayer{"YouAreOld", false}; // that it is there says it all
    if (isOldPlayer.IsSet()) return;
    const preferences::Together greeting;
    const struct
    {
        int balance, amount;
        Stored<int>& earned;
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
