#include "framework/game/game_manager.h"

#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "framework/game/game_messages.h"
#include "framework/items/level.h"
#include "framework/preferences/preferences_factory.h"

namespace framework
{

SCENE_FIELDS(GameManager, GameName, DebugLevel, PlayWebUrl, PlayMarketUrl, iOSWebUrl, IdentifierBase, SecurePreferences,
             ReferencePhysicalScreenHeightInInches, DisplayChangeCheckDelay, PlayerSetupMode, WorldSetupMode,
             LevelSetupMode, CharacterSetupMode, PlayerCount, NumberOfAutoCreatedWorlds, NumberOfAutoCreatedLevels,
             NumberOfAutoCreatedCharacters, WorldUnlockMode, LevelUnlockMode, CharacterUnlockMode, CoinsToUnlockWorlds,
             CoinsToUnlockLevels, CoinsToUnlockCharacters, AutoCreateWorlds, AutoCreateLevels, AutoCreateCharacters,
             WorldLevelNumbers, LevelMaster, NumberedLevelReferences, Variables, LoadWorldDatafromResources,
             LoadLevelDatafromResources, LoadCharacterDatafromResources, SupportedLanguages)

// ---- life

void GameManager::GameSetup()
{
    SingletonPersistant::GameSetup();
    MyDebug::SetDebugLevel(DebugLevel);
    if (SecurePreferences) log::Warning("Secure preferences are not offered: they are stored as they are.");

    SetIsUnlocked(PreferencesFactory::GetInt("IsUnlocked") != 0);
    TimesGamePlayed = PreferencesFactory::GetInt("TimesGamePlayed") + 1;
    TimesLevelsPlayed = PreferencesFactory::GetInt("TimesLevelsPlayed");
    TimesPlayedForRatingPrompt = PreferencesFactory::GetInt("TimesPlayedForRatingPrompt") + 1;

    SetupAudio();
    SetDisplayProperties();
    SetupItems();
    Variables.Load();
    if (!Approximately(DisplayChangeCheckDelay, 0)) StartRoutine(CheckDisplay());
    IsInitialised = true;
}

void GameManager::SaveState()
{
    PreferencesFactory::SetInt("TimesPlayedForRatingPrompt", TimesPlayedForRatingPrompt);
    PreferencesFactory::SetInt("TimesGamePlayed", TimesGamePlayed);
    PreferencesFactory::SetInt("TimesLevelsPlayed", TimesLevelsPlayed);
    Variables.UpdatePreferences();
    PreferencesFactory::Save();
}

void GameManager::OnFrame()
{
    messenger.QueueMessage(UpdateMessage());
    messenger.ProcessQueue();
}

void GameManager::SetIsUnlocked(bool unlocked)
{
    if (std::exchange(isUnlocked, unlocked) != unlocked && IsInitialised)
        SafeQueueMessage(GameUnlockedMessage(unlocked));
    PreferencesFactory::SetInt("IsUnlocked", unlocked ? 1 : 0);
    PreferencesFactory::Save();
}

// ---- resources and scenes

std::string GameManager::GetIdentifierBase() { return IsActive() ? Instance()->IdentifierBase : ""; }

std::string GameManager::GetIdentifierScene(std::string_view sceneName)
{
    std::string base = GetIdentifierBase();
    return (base.empty() ? "" : base + "-") + std::string(sceneName);
}

std::vector<std::string> GameManager::ResourcePaths(std::string_view name, bool fallback)
{
    std::vector<std::string> paths;
    if (std::string base = GetIdentifierBase(); !base.empty()) paths.push_back(base + "/" + std::string(name));
    if (fallback) paths.insert(paths.end(), {std::string(name), "Default/" + std::string(name)});
    return paths;
}

void GameManager::LoadSceneWithTransitions(std::string_view sceneName)
{
    std::string name = GetIdentifierScene(sceneName);
    Scene* active = scenes::Active();
    // The settings open above the interim screen, which goes on where it was.
    if (name == "Settings" && active && active->name == "InterimScreen")
        scenes::Add(name);
    else
        scenes::Load(name);
}

// ---- messages

Messenger* GameManager::GetMessenger() { return IsActive() ? &Instance()->messenger : nullptr; }

void GameManager::SafeRemoveListener(ListenerId listener)
{
    if (Messenger* live = GetMessenger()) live->RemoveListener(listener);
}

bool GameManager::SafeTriggerMessage(const BaseMessage& message)
{
    Messenger* live = GetMessenger();
    return live && live->TriggerMessage(message);
}

}
