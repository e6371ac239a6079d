// How the game manager brings players, worlds, levels and characters into the game.

#include "engine/core/log.h"
#include "framework/game/game_manager.h"
#include "framework/items/character.h"
#include "framework/items/level.h"
#include "framework/items/player.h"
#include "framework/items/world.h"

namespace framework
{

SCENE_FIELDS(MinMax, Min, Max)
SCENE_FIELDS(NumberedLevelReference, Number, GameItemReference)

namespace
{
struct ItemSetup
{
    std::string_view name; // for the log
    GameItemSetupMode mode;
    MinMax numbers;
    GameItem::UnlockModeType unlockMode = GameItem::UnlockModeType::Custom;
    int price = -1;
};

template <class T>
void Load(GameItemManager<T>& items, const ItemSetup& setup)
{
    using enum GameItem::UnlockModeType;
    if (setup.mode == GameItemSetupMode::Automatic)
        items.LoadAutomatic(setup.numbers.Min, setup.numbers.Max, setup.price, setup.unlockMode == Completion,
                            setup.unlockMode == Coins);
    if (setup.mode == GameItemSetupMode::FromResources) items.Load(setup.numbers.Min, setup.numbers.Max);
    if (setup.mode == GameItemSetupMode::Specified)
        log::Error("{} setup mode is not currently implemented. Use one of the other modes for now.", setup.name);
}

// An older switch of the scene does what its successor would.
void Supersede(bool isOn, std::string_view item, std::string_view property, GameItemSetupMode& mode)
{
    if (!isOn) return;
    log::Warning("GameManager {0} creation is improved and the {1} property is replaced. In the GameManager "
                 "component change the {0} Setup to 'Automatic' or 'From Resources' (if using GameItem "
                 "configuration files) to carry forward the existing behaviour (simulating this change for "
                 "now).",
                 item, property);
    mode = GameItemSetupMode::FromResources;
}
}

void GameManager::SetupItems()
{
    GameConfiguration::ReloadSingletonGameConfiguration();
    Players = std::make_shared<PlayerGameItemManager>();
    Worlds = std::make_shared<WorldGameItemManager>();
    Levels = std::make_shared<LevelGameItemManager>();
    Characters = std::make_shared<CharacterGameItemManager>();

    Supersede(AutoCreateWorlds, "World", "AutoCreateWorlds", WorldSetupMode);
    Supersede(AutoCreateLevels, "Level", "AutoCreateLevel", LevelSetupMode);
    Supersede(AutoCreateCharacters, "Character", "AutoCreateCharacters", CharacterSetupMode);

    auto loadLevels = [&](LevelGameItemManager& levels, MinMax numbers) {
        Load(levels, {"Level 'Specified'", LevelSetupMode, numbers, LevelUnlockMode, CoinsToUnlockLevels});
    };
    Load(*Players, {"Player 'Specified'", PlayerSetupMode, {0, PlayerCount - 1}});
    // All else is stored for a player, so there is always one.
    if (Players->Items.empty()) Players->LoadAutomatic(0, 0, -1, false, false);
    Load(*Worlds,
         {"World Specified", WorldSetupMode, {1, NumberOfAutoCreatedWorlds}, WorldUnlockMode, CoinsToUnlockWorlds});
    using enum GameItemSetupMode;
    if (WorldSetupMode == None || LevelSetupMode == Specified)
    {
        loadLevels(*Levels, {1, NumberOfAutoCreatedLevels});
        if (LevelSetupMode == MasterWithOverrides && LevelMaster)
            Levels->LoadMasterWithOverrides(NumberOfAutoCreatedLevels, *LevelMaster, NumberedLevelReferences);
    }
    else if (LevelSetupMode == Automatic || LevelSetupMode == FromResources)
    {
        for (size_t i = 0; i < Worlds->Items.size(); ++i)
        {
            World& world = *Worlds->Items[i];
            world.Levels = std::make_shared<LevelGameItemManager>();
            if (i < WorldLevelNumbers.size())
                loadLevels(*world.Levels, WorldLevelNumbers[i]);
            else
                log::Error("World {} gets no levels: WorldLevelNumbers ends before it.", world.Number);
        }
        if (World* world = Worlds->Selected()) Levels = world->Levels;
    }
    Load(*Characters, {"Character 'Specified'",
                       CharacterSetupMode,
                       {1, NumberOfAutoCreatedCharacters},
                       CharacterUnlockMode,
                       CoinsToUnlockCharacters});
}

template <>
PlayerGameItemManager* ManagerOf<Player>()
{
    return GameManager::IsActive() ? GameManager::Instance()->Players.get() : nullptr;
}
template <>
WorldGameItemManager* ManagerOf<World>()
{
    return GameManager::IsActive() ? GameManager::Instance()->Worlds.get() : nullptr;
}
template <>
LevelGameItemManager* ManagerOf<Level>()
{
    return GameManager::IsActive() ? GameManager::Instance()->Levels.get() : nullptr;
}
template <>
CharacterGameItemManager* ManagerOf<Character>()
{
    return GameManager::IsActive() ? GameManager::Instance()->Characters.get() : nullptr;
}

IBaseGameItemManager* GameManager::GetIBaseGameItemManager(GameConfiguration::GameItemType type)
{
    switch (type)
    {
    case GameConfiguration::GameItemType::Character: return ManagerOf<Character>();
    case GameConfiguration::GameItemType::Level: return ManagerOf<Level>();
    case GameConfiguration::GameItemType::Player: return ManagerOf<Player>();
    case GameConfiguration::GameItemType::World: return ManagerOf<World>();
    }
    return nullptr;
}

void GameManager::SelectWorld(int number)
{
    World* world = Worlds->GetItem(number);
    if (!world) return;
    if (world->Levels) Levels = world->Levels;
    Worlds->SetSelected(world);
    Levels->SetSelected(Levels->Selected()); // remembers it
}

void GameManager::Select(GameItem& item)
{
    for (const auto& world : Worlds->Items)
        if (&item == world.get() || (world->Levels && item.Manager == world->Levels.get())) SelectWorld(world->Number);
    item.Manager->BaseSetSelected(item.Number);
}

int GameManager::DefaultLives() const
{
    Counter* lives = GetPlayer()->GetCounter("Lives");
    return lives ? lives->Configuration.IntDefault : 0;
}

}
