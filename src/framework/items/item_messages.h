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

enum class ItemAmount { Coins, Score, HighScore };

template <class T, ItemAmount Amount>
class AmountChangedMessage : public ChangedMessage<int>
{
public:
    AmountChangedMessage(T& item, int now, int old) : ChangedMessage(now, old), Item(item) {}
    Ref<T> Item;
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
        : ChangedMessage<T>(now, old), GameItem(item), Identifier(counter.Identifier)
    {
    }
    Ref<framework::GameItem> GameItem;
    int Identifier; // the counter's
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
};
using PlayerChangedMessage = SelectionChangedMessage<Player>;
using WorldChangedMessage = SelectionChangedMessage<World>;
using LevelChangedMessage = SelectionChangedMessage<Level>;
using CharacterChangedMessage = SelectionChangedMessage<Character>;

// ---- players

struct LivesChangedMessage : ChangedMessage<int>
{
    using ChangedMessage::ChangedMessage;
};
struct HealthChangedMessage : ChangedMessage<float>
{
    using ChangedMessage::ChangedMessage;
};
struct CustomNameChangedMessage : ChangedMessage<std::string>
{
    using ChangedMessage::ChangedMessage;
};
struct GameWonMessage : BaseMessage
{
};

// ---- levels

struct LevelMessage : BaseMessage
{
    explicit LevelMessage(framework::Level* level) : Level(level) {}
    Ref<framework::Level> Level;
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
};

}
