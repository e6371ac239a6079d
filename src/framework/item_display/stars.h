// The stars of the level that is played: shown, and won by what the player collects.
#pragma once

#include "framework/items/item_messages.h"
#include "framework/utilities/enable_disable_game_object.h"

#include <array>

namespace framework
{

// Met while the level's star has been won.
class EnableBasedUponNumberOfStarsWon : public EnableDisableGameObjectMessaging<StarsWonMessage>
{
    COMPONENT(EnableBasedUponNumberOfStarsWon)

public:
    int Star = 1; // 1..4

private:
    void OnStart() override;
    void ShowSelectedLevel();
    bool LevelChanged(const LevelChangedMessage& message);
    bool IsConditionMet(const StarsWonMessage& message) override;
};

// Puts a copy of a template for each star below its object.
class CreateStarIcons : public Component
{
    COMPONENT(CreateStarIcons)

public:
    Ref<Object> Prefab; // with an EnableBasedUponNumberOfStarsWon, or one below it
    bool UseLevelStarCount = true;
    int Stars = 0; // else

private:
    void OnStart() override;
};

// How much of something wins each star. A star that is won stays.
struct StarTargets
{
    bool TargetsFromLevelConfig = false;
    int Target1Star = 10, Target2Stars = 20, Target3Stars = 30, Target4Stars = 40; // else

protected:
    void WinStars(int amount) const;
};

class StarsWonHandlerCoins : public RunOnMessage<LevelCoinsChangedMessage>, public StarTargets
{
    COMPONENT(StarsWonHandlerCoins)

    bool RunMethod(const LevelCoinsChangedMessage& message) override;
};

class StarsWonHandlerScore : public RunOnMessage<LevelScoreChangedMessage>, public StarTargets
{
    COMPONENT(StarsWonHandlerScore)

    bool RunMethod(const LevelScoreChangedMessage& message) override;
};

}
