// The framework's root: one component, in the first scene before all else, that lives as long as the game.
//
// It owns the messenger, the volumes and the play counters, knows the display, and builds the players,
// worlds, levels and characters that the rest of the game works on.
#pragma once

#include "engine/app/screen.h"
#include "engine/core/assets.h"
#include "engine/core/event.h"
#include "engine/core/log.h"
#include "engine/core/math.h"
#include "framework/game/my_debug.h"
#include "framework/game/singleton.h"
#include "framework/items/game_item_manager.h"
#include "framework/messaging/messenger.h"
#include "framework/utilities/min_max.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{
class AudioSource;
class Sound;
}

namespace framework
{

// How the items of one kind come into the game.
enum class GameItemSetupMode {
    None,
    Automatic,           // made without resources, unlocked as their mode says
    FromResources,       // Level/Level_1 and so on
    Specified,           // not there yet
    MasterWithOverrides, // copies of one level; only where there are no worlds
};

class GameManager : public SingletonPersistant<GameManager>
{
    COMPONENT(GameManager)

public:
    // ---- Set in the scene

    std::string GameName;
    MyDebug::DebugLevelType DebugLevel = MyDebug::DebugLevelType::Warning; // lines below it stay out of the log
    std::string PlayWebUrl, PlayMarketUrl, iOSWebUrl;                      // store pages
    std::string IdentifierBase;     // resources and scenes of one game among several
    bool SecurePreferences = false; // not offered: logged when asked for
    float ReferencePhysicalScreenHeightInInches = 4;
    float DisplayChangeCheckDelay = 0.5f; // seconds; 0: never

    // Players are numbered from 0, all else from 1.
    GameItemSetupMode PlayerSetupMode = GameItemSetupMode::Automatic, WorldSetupMode = GameItemSetupMode::None,
                      LevelSetupMode = GameItemSetupMode::None, CharacterSetupMode = GameItemSetupMode::None;
    int PlayerCount = 1, NumberOfAutoCreatedWorlds = 0, NumberOfAutoCreatedLevels = 10,
        NumberOfAutoCreatedCharacters = 10;
    GameItem::UnlockModeType WorldUnlockMode = GameItem::UnlockModeType::Custom,
                             LevelUnlockMode = GameItem::UnlockModeType::Custom,
                             CharacterUnlockMode = GameItem::UnlockModeType::Custom;
    int CoinsToUnlockWorlds = 10, CoinsToUnlockLevels = 10, CoinsToUnlockCharacters = 10;
    bool AutoCreateWorlds = false, AutoCreateLevels = false, AutoCreateCharacters = false; // old names of FromResources
    std::vector<MinMax> WorldLevelNumbers; // by world: its first and last level
    Ref<Level> LevelMaster;
    std::vector<NumberedLevelReference> NumberedLevelReferences; // in place of the master

    framework::Variables Variables; // of the whole game

    // Older scenes give these, and nothing reads them: resources are looked for anyway, and languages stand in the
    // LocalisationConfiguration.
    bool LoadWorldDatafromResources = false, LoadLevelDatafromResources = false, LoadCharacterDatafromResources = false;
    std::vector<std::string> SupportedLanguages;

    // ---- The items. Where there are worlds, Levels are those of the world in play.

    std::shared_ptr<PlayerGameItemManager> Players;
    std::shared_ptr<WorldGameItemManager> Worlds;
    std::shared_ptr<LevelGameItemManager> Levels;
    std::shared_ptr<CharacterGameItemManager> Characters;
    static IBaseGameItemManager* GetIBaseGameItemManager(GameConfiguration::GameItemType type);

    Player* GetPlayer() const { return Players->Selected(); } // there always is one
    Player* GetPlayer(int playerNumber) const { return Players->GetItem(playerNumber); }
    void SetPlayerByNumber(int playerNumber) { Players->SetSelected(playerNumber); }
    int DefaultLives() const; // with which a player starts

    void SelectWorld(int number); // and its levels
    void Select(GameItem& item);  // a level brings its world

    // ---- The game

    bool IsInitialised = false; // changes are told only from then on
    bool IsUserInteractionEnabled = true;
    bool IsSplashScreenShown = false;
    int TimesGamePlayed = 0, TimesLevelsPlayed = 0, TimesPlayedForRatingPrompt = 0;

    bool IsUnlocked() const { return isUnlocked; }
    void SetIsUnlocked(bool unlocked);

    // ---- Sound; volumes are 0..1

    Ref<AudioSource> BackGroundAudioSource;
    std::vector<Ref<AudioSource>> EffectAudioSources;

    float BackGroundAudioVolume() const { return backGroundAudioVolume; }
    void SetBackGroundAudioVolume(float volume, bool isKept = true); // for the next start
    float EffectAudioVolume() const { return effectAudioVolume; }
    void SetEffectAudioVolume(float volume);
    // At a pitch somewhere between the two.
    void PlayEffect(Sound* clip, float pitchLow = 1, float pitchHigh = 1);

    // ---- The display

    // What the main camera sees, measured in its own plane and in the plane z = 0.
    Vector3 WorldBottomLeftPosition, WorldTopRightPosition, WorldSize;
    Vector3 WorldBottomLeftPositionXYPlane, WorldTopRightPositionXYPlane;
    float AspectRatioMultiplier = 1;          // 1 for a picture of 4 to 3
    float PhysicalScreenHeightMultiplier = 1; // 1 for the reference height; larger on smaller screens
    Event<Vector2> OnResolutionChange;
    Event<screen::Orientation> OnOrientationChange;

    void SetDisplayProperties();

    // ---- Resources and scenes

    static std::string GetIdentifierBase();
    static std::string GetIdentifierScene(std::string_view sceneName);
    // Looks in the folder of IdentifierBase; with fallback also without it and in "Default".
    template <class T>
    static T* LoadResource(std::string_view name, bool fallback = true);
    static void LoadSceneWithTransitions(std::string_view sceneName);
    // Where levels and worlds lead back to. The game sets this, for its menu changes.
    static inline std::string (*MainMenuScene)() = [] { return std::string("Main_Menu_Day"); };

    // ---- Messages. Without a manager these do nothing and answer 0 or false.

    static Messenger* GetMessenger();
    template <class T, class Base, class M>
    static ListenerId SafeAddListener(T* owner, bool (Base::*method)(const M&));
    // For a method that needs nothing from the message, such as one that writes a display anew.
    template <class M, class T, class Method>
    static void SafeAddListener(T* owner, Method method);
    static void SafeRemoveListener(ListenerId listener);
    template <class M>
    static bool SafeQueueMessage(M message);
    static bool SafeTriggerMessage(const BaseMessage& message);

protected:
    void GameSetup() override;
    void SaveState() override;
    void OnFrame() override;

private:
    void SetupItems();
    void SetupAudio();
    Routine CheckDisplay();
    static std::vector<std::string> ResourcePaths(std::string_view name, bool fallback);

    Messenger messenger;
    bool isUnlocked = false;
    float backGroundAudioVolume = 1, effectAudioVolume = 1;
};

// ------------------------------------------------------------------------------------------------------------------

template <class T>
T* GameManager::LoadResource(std::string_view name, bool fallback)
{
    for (const std::string& path : ResourcePaths(name, fallback))
        if (T* found = resources::Load<T>(path)) return found;
    return nullptr;
}

template <class T, class Base, class M>
ListenerId GameManager::SafeAddListener(T* owner, bool (Base::*method)(const M&))
{
    Messenger* live = GetMessenger();
    return live ? live->AddListener(owner, method) : 0;
}

template <class M, class T, class Method>
void GameManager::SafeAddListener(T* owner, Method method)
{
    if (Messenger* live = GetMessenger())
        live->AddListener<M>(owner, [owner, method](const M&) {
            (owner->*method)();
            return true;
        });
}

template <class M>
bool GameManager::SafeQueueMessage(M message)
{
    Messenger* live = GetMessenger();
    return live && live->QueueMessage(std::move(message));
}

}
