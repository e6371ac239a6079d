// The components about game items, one of each family for every kind of item. A family is written once, for any
// item; here its members learn which manager to ask.

#include "framework/buttons/create_game_item_buttons.h"
#include "framework/buttons/unlock_game_item_button.h"
#include "framework/item_display/instantiate_prefab.h"
#include "framework/item_display/set_from_variable.h"
#include "framework/item_display/show_counter.h"
#include "framework/item_display/show_game_item.h"
#include "framework/item_display/show_value_animated.h"
#include "framework/items/generic_game_item_manager.h"
#include "framework/items/item_messages.h"

namespace framework
{

#define FOR_ITEMS(Name, Family, T)                                                                                     \
    class Name : public Family                                                                                         \
    {                                                                                                                  \
        COMPONENT(Name)                                                                                                \
        IBaseGameItemManager* GetIBaseGameItemManager() const override { return ManagerOf<T>(); }                      \
    };

// FOR_EACH_KIND(Show, Prefab, ...) makes ShowLevelPrefab, ShowPlayerPrefab, ShowWorldPrefab and ShowCharacterPrefab.
#define FOR_EACH_KIND(Before, After, Family)                                                                           \
    FOR_ITEMS(Before##Level##After, Family, Level)                                                                     \
    FOR_ITEMS(Before##Player##After, Family, Player)                                                                   \
    FOR_ITEMS(Before##World##After, Family, World)                                                                     \
    FOR_ITEMS(Before##Character##After, Family, Character)

FOR_EACH_KIND(, GameItemContext, GameItemContextBase)
FOR_ITEMS(ShowPlayerInfo, ShowGameItemInfo, Player)
FOR_ITEMS(ShowWorldInfo, ShowGameItemInfo, World)
FOR_ITEMS(ShowCharacterInfo, ShowGameItemInfo, Character)
FOR_ITEMS(ShowGenericGameItemInfo, ShowGameItemInfo, GenericGameItem)
FOR_EACH_KIND(Show, Counter, ShowCounter)
FOR_EACH_KIND(Show, Prefab, ShowPrefab)
FOR_EACH_KIND(Instantiate, Prefab, InstantiatePrefab)
FOR_EACH_KIND(SetImageTo, Sprite, SetImageToSprite)
FOR_EACH_KIND(SetSpriteRendererTo, Sprite, SetSpriteRendererToSprite)
FOR_EACH_KIND(SetPositionFrom, Variable, SetPositionFromGameItemVariable)
FOR_EACH_KIND(SetRotationFrom, Variable, SetRotationFromGameItemVariable)
FOR_EACH_KIND(SetScaleFrom, Variable, SetScaleFromGameItemVariable)
FOR_EACH_KIND(SetGradientBackgroundFrom, Variable, SetGradientBackgroundFromGameItemVariable)

// Levels without a picture show none.
class SetImageToLevelSpriteX : public SetImageToLevelSprite
{
    COMPONENT(SetImageToLevelSpriteX)

public:
    SetImageToLevelSpriteX() { HideWithoutSprite = true; }
};

FOR_ITEMS(WorldButton, GameItemButton, World)
FOR_ITEMS(PlayerButton, GameItemButton, Player)
FOR_ITEMS(CharacterButton, GameItemButton, Character)
FOR_ITEMS(GenericGameItemButton, GameItemButton, GenericGameItem)

FOR_ITEMS(UnlockLevelButton, UnlockGameItemButton, Level)
FOR_ITEMS(UnlockWorldButton, UnlockGameItemButton, World)
FOR_ITEMS(UnlockCharacterButton, UnlockGameItemButton, Character)
FOR_ITEMS(UnlockGenericGameItemButton, UnlockGameItemButton, GenericGameItem)

FOR_ITEMS(CreateCharacterButtons, CreateGameItemButtons, Character)
FOR_ITEMS(CreateGenericGameItemButtons, CreateGameItemButtons, GenericGameItem)

class CreateLevelButtons : public CreateGameItemButtons
{
    COMPONENT(CreateLevelButtons)

public:
    CreateLevelButtons() { ClickUnlockedSceneToLoad = "Game"; }
    IBaseGameItemManager* GetIBaseGameItemManager() const override { return ManagerOf<Level>(); }
};

class CreateWorldButtons : public CreateGameItemButtons
{
    COMPONENT(CreateWorldButtons)

public:
    CreateWorldButtons() { ClickUnlockedSceneToLoad = GameManager::MainMenuScene(); }
    IBaseGameItemManager* GetIBaseGameItemManager() const override { return ManagerOf<World>(); }
};

// Only lives say nothing of their item: they are the selected player's.
template <class T, class M>
bool IsOfSelected(const M& message)
{
    if constexpr (requires { message.Item; }) return message.Item && message.Item == ManagerOf<T>()->Selected();
    return true;
}

// Shows an amount of the selected item, 0 while there is none.
#define SHOW_AMOUNT(Name, T, Amount, Message)                                                                          \
    class Name : public ShowValueAnimated                                                                              \
    {                                                                                                                  \
        COMPONENT(Name)                                                                                                \
        int GetLatestValue() override                                                                                  \
        {                                                                                                              \
            const auto* items = ManagerOf<T>();                                                                        \
            return items && items->Selected() ? items->Selected()->Amount() : 0;                                       \
        }                                                                                                              \
        void OnStart() override                                                                                        \
        {                                                                                                              \
            ShowValueAnimated::OnStart();                                                                              \
            hearsChanges = GameManager::SafeAddListener(this, &Name::AmountChanged) != 0;                              \
        }                                                                                                              \
        bool AmountChanged(const Message& message)                                                                     \
        {                                                                                                              \
            if (IsOfSelected<T>(message)) ValueChanged(message.New);                                                   \
            return true;                                                                                               \
        }                                                                                                              \
    };

SHOW_AMOUNT(ShowCoins, Player, Coins, PlayerCoinsChangedMessage)
SHOW_AMOUNT(ShowScore, Player, Score, PlayerScoreChangedMessage)
SHOW_AMOUNT(ShowHighScore, Player, HighScore, PlayerHighScoreChangedMessage)
SHOW_AMOUNT(ShowLives, Player, Lives, LivesChangedMessage)
SHOW_AMOUNT(ShowLevelCoins, Level, Coins, LevelCoinsChangedMessage)
SHOW_AMOUNT(ShowLevelScore, Level, Score, LevelScoreChangedMessage)
SHOW_AMOUNT(ShowLevelHighScore, Level, HighScore, LevelHighScoreChangedMessage)

}
