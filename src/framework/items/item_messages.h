// What game items tell. The messages of one kind are told apart by their item, so that a display is written
// once for all.
#pragma once

#include "framework/game/game_manager.h"
#include "framework/items/character.h"
#include "framework/items/level.h"
#include "framework/items/player.h"
#include "framework/items/world.h"

namespace framework
{

// Another item stands in a text by its kind and number: "Level 7".
template <class T>
requires std::is_base_of_v<GameItem, T> std::string AsLogged(const Ref<T>& item)
{
    return item ? fmt::format("{} {}", item->IdentifierBase(), item->Number) : "";
}

// Begins the names of the messages that are about one kind of items only.
template <class T>
constexpr std::string_view KindOfItem()
{
    if constexpr (std::is_same_v<T, GameItem>)
        return "";
    else
        return T::Kind.IdentifierBase;
}

enum class ItemAmount { Coins, Score, HighScore };

template <class T, ItemAmount Amount>
class AmountChangedMessage : public ChangedMessage<int>
{
public:
    AmountChangedMessage(T& item, int now, int old) : ChangedMessage(now, old), Item(item) {}
    Ref<T> Item;

    std::string Name() const override { return fmt::format("{}{}ChangedMessage", KindOfItem<T>(), EnumName(Amount)); }
    std::string Text() const override
    {
        constexpr std::string_view Names[] = {"Coins", "Score", "High Score"};
        const std::string_view name = Names[static_cast<int>(Amount)];
        const std::string change = fmt::format("New {0} {1}, Old {0} {2}", name, New, Old);
        if (std::is_same_v<T, Player> || !Item) return change;
        if (std::is_same_v<T, Level>) return fmt::format("Level {}, {}", Item->Number, change);
        return fmt::format("GameItem Type {}, GameItem Number {}, {}", Item->IdentifierBase(), Item->Number, change);
    }
};
using CoinsChangedMessage = AmountChangedMessage<GameItem, ItemAmount::Coins>;
using ScoreChangedMessage = AmountChangedMessage<GameItem, ItemAmount::Score>;
using HighScoreChangedMessage = AmountChangedMessage<GameItem, ItemAmount::HighScore>;
using PlayerCoinsChangedMessage = AmountChangedMessage<Player, ItemAmount::Coins>;
using PlayerScoreChangedMessage = AmountChangedMessage<Player, ItemAmount::Score>;
using PlayerHighScoreChangedMessage = AmountChangedMessage<Player, ItemAmount::HighScore>;
using LevelCoinsChangedMessage = AmountChangedMessage<Level, ItemAmount::Coins>;
using LevelScoreChangedMessage = AmountChangedMessage<Level, ItemAmount::Score>;
using LevelHighScoreChangedMessage = AmountChangedMessage<Level, ItemAmount::HighScore>;

template <class T>
void QueueAmountChangedMessage(T& item, ItemAmount amount, int now, int old)
{
    using enum ItemAmount;
    switch (amount)
    {
    case Coins: GameManager::SafeQueueMessage(AmountChangedMessage<T, Coins>(item, now, old)); break;
    case Score: GameManager::SafeQueueMessage(AmountChangedMessage<T, Score>(item, now, old)); break;
    case HighScore: GameManager::SafeQueueMessage(AmountChangedMessage<T, HighScore>(item, now, old)); break;
    }
}

// Any counter of any item, after the more special messages.
template <class T, bool Best>
class CounterChangedMessage : public ChangedMessage<T>
{
public:
    CounterChangedMessage(framework::GameItem& item, const Counter& counter, T now, T old)
        : ChangedMessage<T>(now, old),
          GameItem(item),
          Identifier(counter.Identifier),
          CounterName(counter.Configuration.Name)
    {
    }
    Ref<framework::GameItem> GameItem;
    int Identifier; // the counter's
    std::string CounterName;

    std::string Name() const override
    {
        return fmt::format("Counter{}Amount{}ChangedMessage", std::is_same_v<T, int> ? "Int" : "Float",
                           Best ? "Best" : "");
    }
    std::string Text() const override
    {
        return fmt::format("GameItem Type {}, GameItem Number {}, Counter {}, New Amount {}, Old Amount {}",
                           GameItem ? GameItem->IdentifierBase() : "", GameItem ? GameItem->Number : 0, CounterName,
                           this->New, this->Old);
    }
};
using CounterIntAmountChangedMessage = CounterChangedMessage<int, false>;
using CounterIntAmountBestChangedMessage = CounterChangedMessage<int, true>;
using CounterFloatAmountChangedMessage = CounterChangedMessage<float, false>;
using CounterFloatAmountBestChangedMessage = CounterChangedMessage<float, true>;

// Another item of its kind has been selected.
template <class T>
class SelectionChangedMessage : public ChangedMessage<Ref<T>>
{
public:
    using ChangedMessage<Ref<T>>::ChangedMessage;

    std::string Name() const override { return fmt::format("{}ChangedMessage", KindOfItem<T>()); }
    std::string Text() const override
    {
        return fmt::format("New {0} {1}, Old {0} {2}", KindOfItem<T>(), AsLogged(this->New), AsLogged(this->Old));
    }
};
using PlayerChangedMessage = SelectionChangedMessage<Player>;
using WorldChangedMessage = SelectionChangedMessage<World>;
using LevelChangedMessage = SelectionChangedMessage<Level>;
using CharacterChangedMessage = SelectionChangedMessage<Character>;

// ---- players

struct LivesChangedMessage : ChangedMessage<int>
{
    using ChangedMessage::ChangedMessage;
    std::string Text() const override { return Tell("New Lives {0}, Old Lives {1}", New, Old); }
};
struct HealthChangedMessage : ChangedMessage<float>
{
    using ChangedMessage::ChangedMessage;
    std::string Text() const override { return Tell("New Health {0}, Old Health {1}", New, Old); }
};
struct CustomNameChangedMessage : ChangedMessage<std::string>
{
    using ChangedMessage::ChangedMessage;
    std::string Text() const override { return Tell("New Name {0}, Old Name {1}", New, Old); }
};
struct GameWonMessage : BaseMessage
{
};

// ---- levels

struct LevelMessage : BaseMessage
{
    explicit LevelMessage(framework::Level* level) : Level(level) {}
    Ref<framework::Level> Level;
    std::string Text() const override { return Tell("Level {0}", Level); }
};
struct LevelStartedMessage : LevelMessage
{
    using LevelMessage::LevelMessage;
};
struct LevelPausedMessage : LevelMessage
{
    using LevelMessage::LevelMessage;
};
struct LevelResumedMessage : LevelMessage
{
    using LevelMessage::LevelMessage;
};
struct LevelEndedMessage : LevelMessage
{
    LevelEndedMessage(framework::Level* level, bool won) : LevelMessage(level), Won(won) {}
    bool Won;
};
// Bit n - 1 stands for star n.
struct StarsWonMessage : ChangedMessage<int>
{
    StarsWonMessage(framework::Level& level, int now, int old) : ChangedMessage(now, old), Level(level) {}
    Ref<framework::Level> Level;
    std::string Text() const override
    {
        return Tell("Level {0}, New Stars Won {1}, Old Stars Won {2}", Level ? Level->Number : 0, New, Old);
    }
};

}
