#include "framework/item_display/stars.h"

#include "framework/items/level_manager.h"

namespace framework
{

SCENE_FIELDS(EnableBasedUponNumberOfStarsWon, Star, ConditionMetGameObject, ConditionNotMetGameObject)
SCENE_FIELDS(CreateStarIcons, Prefab, UseLevelStarCount, Stars)
SCENE_NEEDS(CreateStarIcons, Prefab)
SCENE_FIELDS(StarsWonHandlerCoins, TargetsFromLevelConfig, Target1Star, Target2Stars, Target3Stars, Target4Stars)
SCENE_FIELDS(StarsWonHandlerScore, TargetsFromLevelConfig, Target1Star, Target2Stars, Target3Stars, Target4Stars)

void EnableBasedUponNumberOfStarsWon::OnStart()
{
    ShowSelectedLevel();
    GameManager::SafeAddListener(this, &EnableBasedUponNumberOfStarsWon::LevelChanged);
    EnableDisableGameObjectMessaging::OnStart();
}

void EnableBasedUponNumberOfStarsWon::ShowSelectedLevel()
{
    if (Level* level = LevelManager::Level()) RunMethod(StarsWonMessage(*level, level->StarsWon(), level->StarsWon()));
}

bool EnableBasedUponNumberOfStarsWon::LevelChanged(const LevelChangedMessage&)
{
    ShowSelectedLevel();
    return true;
}

bool EnableBasedUponNumberOfStarsWon::IsConditionMet(const StarsWonMessage& message)
{
    return message.Level && message.Level->IsStarWon(Star);
}

void CreateStarIcons::OnStart()
{
    const Level* level = LevelManager::Level();
    const int count = !UseLevelStarCount ? Stars : level ? level->StarTotalCount : 0;
    if (!Prefab) return;
    for (int star = 1; star <= count; ++star)
        Instantiate(*Prefab, &Owner(), [star](Object& icon) {
            if (auto* shown = icon.GetInChildren<EnableBasedUponNumberOfStarsWon>(true)) shown->Star = star;
        });
}

void StarTargets::WinStars(int amount) const
{
    Level* level = LevelManager::Level();
    if (!level) return;
    const std::array<float, 4> ofLevel{level->Star1Target, level->Star2Target, level->Star3Target, level->Star4Target};
    const std::array<int, 4> own{Target1Star, Target2Stars, Target3Stars, Target4Stars};
    for (int i = 0; i < 4; ++i)
        if (static_cast<float>(amount) >= (TargetsFromLevelConfig ? ofLevel[i] : static_cast<float>(own[i])))
            level->StarWon(i + 1, true);
}

bool StarsWonHandlerCoins::RunMethod(const LevelCoinsChangedMessage& message)
{
    WinStars(message.New);
    return true;
}

bool StarsWonHandlerScore::RunMethod(const LevelScoreChangedMessage& message)
{
    WinStars(message.New);
    return true;
}

}
