// What the game numbers and keeps track of: players, worlds, levels, characters.
//
// An item is authored as a resource (Level/Level_3.asset.json) or made by its manager (game_item_manager.h).
// What must survive the end of the game is stored under keys that name the owning player and the item:
// P0.L3.IsU.
#pragma once

#include "engine/core/field_types.h"
#include "engine/storage/stored.h"
#include "framework/game/game_configuration.h"
#include "framework/items/counter.h"
#include "framework/items/variables.h"
#include "framework/localisation/localisable.h"

#include <deque>
#include <string>
#include <string_view>
#include <vector>

namespace framework
{

class IBaseGameItemManager;
class Player;
enum class ItemAmount;

// What tells the kinds of items apart. The class of each kind has one, called Kind.
struct GameItemKind
{
    std::string_view IdentifierBase;      // in resource paths, default names and texts: "Level"
    std::string_view IdentifierBasePrefs; // in preference keys: "L"
    std::vector<CounterConfiguration> GameConfiguration::*Counters;
};

class GameItem : public DataAsset, public ICounterChangedCallback
{
    SCENE_CLASS(GameItem)

public:
    // How items that come without a resource are unlocked.
    enum class UnlockModeType { Custom, Completion, Coins };
    // What one of the item's pictures or templates is for. A custom one is known by its name.
    enum class LocalisableType { Custom, SelectionMenu, InGame, UnlockWindow, SelectionPreview };
    template <class T>
    struct LocalisableEntry
    {
        LocalisableType Type = LocalisableType::Custom;
        std::string Name;
        LocalisableObject<T> Object;
    };

    // ---- Authored

    // Without a key of their own these are the texts L3.Name and L3.Desc; the name of a level that has none is
    // Level.Name with its number.
    LocalisableText LocalisableName{.IsLocalised = true};
    LocalisableText LocalisableDescription{.IsLocalised = true};
    bool StartUnlocked = false;
    bool UnlockWithCoins = true;
    bool UnlockWithCompletion = false; // of the item before it
    int ValueToUnlock = 0;             // the price in coins
    std::vector<LocalisableEntry<Object>> LocalisablePrefabs;
    std::vector<LocalisableEntry<engine::Sprite>> LocalisableSprites;
    framework::Variables Variables;

    // ---- The item in the game

    int Number = 0;
    IBaseGameItemManager* Manager = nullptr; // that holds it
    bool IsUnlocked = false;
    bool IsUnlockedAnimationShown = false; // the player has seen it being unlocked

    // Takes its number, its owner (none for a player) and what was stored. From then on changes are told.
    void Initialise(int number, Player* owner);
    bool IsInitialised() const { return isInitialised; }
    // Writes what must survive. Saving the store is up to the caller.
    virtual void UpdatePreferences();

    std::string_view IdentifierBase() const { return kind.IdentifierBase; }
    std::string Name() const;
    std::string Description() const;

    // The picture of the item: the resource Level/Level_3.
    engine::Sprite* Sprite();
    // The first entry of the type, or of the name for Custom, in a language or the current one. None without
    // an entry.
    engine::Sprite* GetSprite(LocalisableType type, std::string_view name = "", std::string_view language = "",
                              bool fallbackToDefault = true) const;
    Object* GetPrefab(LocalisableType type, std::string_view name = "", std::string_view language = "",
                      bool fallbackToDefault = true) const;
    Object* InstantiatePrefab(LocalisableType type, std::string_view name = "", Object* parent = nullptr,
                              bool worldPositionStays = true) const;

    // ---- Counters. One that the kind's configuration lacks is none, and its amount 0.

    int GetCounterIndex(std::string_view name) const; // -1 for none
    Counter* GetCounter(int index);
    Counter* GetCounter(std::string_view name); // logs that there is none

    int Score() const { return score ? score->IntAmount() : 0; }
    int HighScore() const { return score ? score->IntAmountBest() : 0; }
    int OldHighScore() const { return oldHighScore; } // when the item was last stored
    void SetScore(int points);
    void AddPoints(int points = 1);
    void RemovePoints(int points = 1);

    // The best score of all players on this device, and the number of its player; -1: there is none. The game
    // sets them.
    int HighScoreLocalPlayers = 0, HighScoreLocalPlayersPlayerNumber = -1;

    int Coins() const { return coins ? coins->IntAmount() : 0; }
    void SetCoins(int amount);
    void AddCoins(int amount = 1);
    void RemoveCoins(int amount = 1);

    // ---- Settings: single values of the item in the preferences. A value that equals the default takes no
    // key.

    template <class T>
    using SettingOf =
        std::conditional_t<std::is_convertible_v<T, std::string_view>, std::string, T>; // of "Ann", a text

    template <class T>
    SettingOf<T> GetSetting(std::string_view key, const T& defaultValue = {}) const
    {
        return LoadStored<SettingOf<T>>(playerPrefix + std::string(key), SettingOf<T>(defaultValue));
    }
    template <class T>
    void SetSetting(std::string_view key, const T& value, const SettingOf<T>& defaultValue = {}) const
    {
        std::string fullKey = playerPrefix + std::string(key);
        value == defaultValue ? preferences::Delete(fullKey) : SaveStored(fullKey, SettingOf<T>(value));
    }
    std::string FullKey(std::string_view key) const { return itemPrefix + std::string(key); } // without the owner

    // ---- Files of the game's own about the item. None, or null, where there is no such file.

    Json LoadJsonData() const;     // Level/Level_3.json
    Json LoadJsonGameData() const; // Level/Level_GameData_3.json
    // The data asset Level/Level_3_Extension, if it is a T.
    template <class T>
    T* GetExtension() const
    {
        return dynamic_cast<T*>(LoadExtension());
    }

protected:
    explicit GameItem(const GameItemKind& kind) : kind(kind) {}

    virtual void CustomInitialisation() {} // the last step of Initialise
    virtual void SendAmountChangedMessage(ItemAmount amount, int now, int old);
    void CounterIntAmountChanged(Counter& counter, int oldAmount) override;
    void CounterIntAmountBestChanged(Counter& counter, int oldAmount) override;
    void CounterFloatAmountChanged(Counter& counter, float oldAmount) override;
    void CounterFloatAmountBestChanged(Counter& counter, float oldAmount) override;

private:
    Json LoadJson(std::string_view file) const;
    DataAsset* LoadExtension() const;

    const GameItemKind& kind;
    bool isInitialised = false;
    std::string itemPrefix, playerPrefix; // "L3." and "P0.L3."; a player's are both "P0."
    std::deque<Counter> counters;
    Counter* coins = nullptr;
    Counter* score = nullptr;
    int oldHighScore = 0;
    std::optional<Ref<engine::Sprite>> sprite; // looked for once
};

}
