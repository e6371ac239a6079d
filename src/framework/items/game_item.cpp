#include "framework/items/game_item.h"

#include "engine/core/log.h"
#include "engine/net/untrusted_json.h"
#include "engine/ui/sprite.h"
#include "framework/game/game_manager.h"
#include "framework/items/item_messages.h"
#include "framework/items/player.h"
#include "framework/preferences/preferences_factory.h"
#include <nlohmann/json.hpp>

namespace framework
{

using SpriteEntry = GameItem::LocalisableEntry<Sprite>;
using PrefabEntry = GameItem::LocalisableEntry<Object>;
SCENE_FIELDS(SpriteEntry, Type, Name, Object)
SCENE_FIELDS(PrefabEntry, Type, Name, Object)
SCENE_FIELDS(GameItem, LocalisableName, LocalisableDescription, StartUnlocked, UnlockWithCoins, UnlockWithCompletion,
             ValueToUnlock, LocalisablePrefabs, LocalisableSprites, Variables)

// ---- life

void GameItem::Initialise(int number, Player* owner)
{
    Number = number;
    itemPrefix = fmt::format("{}{}.", kind.IdentifierBasePrefs, Number);
    playerPrefix = (owner ? owner->FullKey("") : "") + itemPrefix;

    for (const CounterConfiguration& configuration : GameConfiguration::Instance().*kind.Counters)
        counters.emplace_back(configuration, playerPrefix, kind.IdentifierBase, static_cast<int>(counters.size()), this)
            .LoadFromPrefs();
    coins = GetCounter(GetCounterIndex("Coins"));
    score = GetCounter(GetCounterIndex("Score"));
    oldHighScore = HighScore();
    HighScoreLocalPlayers = PreferencesFactory::GetInt(FullKey("HSLP"));
    HighScoreLocalPlayersPlayerNumber = PreferencesFactory::GetInt(FullKey("HSLPN"), -1);

    IsUnlocked = StartUnlocked || GetSetting("IsU", false);
    IsUnlockedAnimationShown = StartUnlocked || GetSetting("IsUAS", false);
    Variables.Load(playerPrefix);
    CustomInitialisation();
    isInitialised = true;
}

void GameItem::UpdatePreferences()
{
    SetSetting("IsU", IsUnlocked);
    SetSetting("IsUAS", IsUnlockedAnimationShown);
    // These belong to no player.
    if (HighScoreLocalPlayers != 0) PreferencesFactory::SetInt(FullKey("HSLP"), HighScoreLocalPlayers);
    if (HighScoreLocalPlayersPlayerNumber != -1)
        PreferencesFactory::SetInt(FullKey("HSLPN"), HighScoreLocalPlayersPlayerNumber);
    Variables.UpdatePreferences(playerPrefix);
    for (const Counter& counter : counters) counter.UpdatePreferences();
    oldHighScore = HighScore();
}

// ---- texts, pictures and templates

std::string GameItem::Name() const
{
    if (!LocalisableName.IsLocalisedWithNoKey()) return LocalisableName.GetValue();
    if (auto own = GlobalLocalisation::GetText(FullKey("Name"))) return *own;
    const std::string ofKind = fmt::format("{}.Name", kind.IdentifierBase);
    return GlobalLocalisation::Exists(ofKind) ? GlobalLocalisation::FormatText(ofKind, {Number})
                                              : fmt::format("{} {}", kind.IdentifierBase, Number);
}

std::string GameItem::Description() const
{
    if (!LocalisableDescription.IsLocalisedWithNoKey()) return LocalisableDescription.GetValue();
    return GlobalLocalisation::GetText(FullKey("Desc")).value_or(FullKey("Desc"));
}

Sprite* GameItem::Sprite()
{
    if (!sprite)
        sprite = GameManager::LoadResource<engine::Sprite>(fmt::format("{0}/{0}_{1}", kind.IdentifierBase, Number));
    return *sprite;
}

namespace
{
template <class T>
T* FindObject(const std::vector<GameItem::LocalisableEntry<T>>& entries, GameItem::LocalisableType type,
              std::string_view name, std::string_view language, bool fallbackToDefault)
{
    for (auto& entry : entries)
        if (type == GameItem::LocalisableType::Custom ? entry.Name == name : entry.Type == type)
            return entry.Object.GetObject(language, fallbackToDefault);
    return nullptr;
}
}

Sprite* GameItem::GetSprite(LocalisableType type, std::string_view name, std::string_view language,
                            bool fallbackToDefault) const
{
    return FindObject(LocalisableSprites, type, name, language, fallbackToDefault);
}

Object* GameItem::GetPrefab(LocalisableType type, std::string_view name, std::string_view language,
                            bool fallbackToDefault) const
{
    return FindObject(LocalisablePrefabs, type, name, language, fallbackToDefault);
}

Object* GameItem::InstantiatePrefab(LocalisableType type, std::string_view name, Object* parent,
                                    bool worldPositionStays) const
{
    const Object* prefab = GetPrefab(type, name);
    if (!prefab) return nullptr;
    if (!parent || !worldPositionStays) return &Instantiate(*prefab, parent);
    return &Instantiate(*prefab, prefab->Position(), prefab->Rotation(), parent);
}

// ---- files of the game's own

Json GameItem::LoadJsonData() const { return LoadJson(""); }
Json GameItem::LoadJsonGameData() const { return LoadJson("GameData_"); }
Json GameItem::LoadJson(std::string_view file) const
{
    const std::string path = fmt::format("{0}/{0}_{1}{2}", kind.IdentifierBase, file, Number);
    const auto* text = GameManager::LoadResource<TextAsset>(path);
    if (!text) return nullptr;
    std::string problem;
    if (const auto json = net::ParseUntrustedJson(text->text, &problem)) return *json;
    log::Error("{} is broken: {}", path, problem);
    return nullptr;
}

DataAsset* GameItem::LoadExtension() const
{
    return GameManager::LoadResource<DataAsset>(fmt::format("{0}/{0}_{1}_Extension", kind.IdentifierBase, Number));
}

// ---- counters

int GameItem::GetCounterIndex(std::string_view name) const
{
    auto found = std::ranges::find(counters, name, [](const Counter& c) { return c.Configuration.Name; });
    return found == counters.end() ? -1 : found->Identifier;
}

Counter* GameItem::GetCounter(int index)
{
    return index >= 0 && index < static_cast<int>(counters.size()) ? &counters[index] : nullptr;
}

Counter* GameItem::GetCounter(std::string_view name)
{
    Counter* counter = GetCounter(GetCounterIndex(name));
    if (!counter) log::Error("{} {} has no counter \"{}\"", kind.IdentifierBase, Number, name);
    return counter;
}

void GameItem::SetScore(int points)
{
    if (score) score->Set(points);
}
void GameItem::AddPoints(int points)
{
    if (score) score->Increase(points);
}
void GameItem::RemovePoints(int points)
{
    if (score) score->Decrease(points);
}
void GameItem::SetCoins(int amount)
{
    if (coins) coins->Set(amount);
}
void GameItem::AddCoins(int amount)
{
    if (coins) coins->Increase(amount);
}
void GameItem::RemoveCoins(int amount)
{
    if (coins) coins->Decrease(amount);
}

void GameItem::CounterIntAmountChanged(Counter& counter, int oldAmount)
{
    if (!isInitialised) return;
    const int now = counter.IntAmount();
    if (&counter == coins) SendAmountChangedMessage(ItemAmount::Coins, now, oldAmount);
    if (&counter == score) SendAmountChangedMessage(ItemAmount::Score, now, oldAmount);
    GameManager::SafeQueueMessage(CounterIntAmountChangedMessage(*this, counter, now, oldAmount));
}

void GameItem::CounterIntAmountBestChanged(Counter& counter, int oldAmount)
{
    if (!isInitialised) return;
    const int now = counter.IntAmountBest();
    if (&counter == score) SendAmountChangedMessage(ItemAmount::HighScore, now, oldAmount);
    GameManager::SafeQueueMessage(CounterIntAmountBestChangedMessage(*this, counter, now, oldAmount));
}

void GameItem::CounterFloatAmountChanged(Counter& counter, float oldAmount)
{
    if (isInitialised)
        GameManager::SafeQueueMessage(
            CounterFloatAmountChangedMessage(*this, counter, counter.FloatAmount(), oldAmount));
}

void GameItem::CounterFloatAmountBestChanged(Counter& counter, float oldAmount)
{
    if (isInitialised)
        GameManager::SafeQueueMessage(
            CounterFloatAmountBestChangedMessage(*this, counter, counter.FloatAmountBest(), oldAmount));
}

void GameItem::SendAmountChangedMessage(ItemAmount amount, int now, int old)
{
    QueueAmountChangedMessage(*this, amount, now, old);
}

}
