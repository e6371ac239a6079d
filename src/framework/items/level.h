// One level: its targets, and what the player has reached in it.
#pragma once

#include "framework/items/game_item.h"

#include <array>
#include <vector>

namespace framework
{

enum class GameMode { Campus, Extreme, Open_World, Night, Challenge, Bonus };

enum class Group {
    Beginner,
    Basic,
    Rookie,
    Easy,
    Intermediate,
    Hard,
    Tough,
    Advance,
    Expert,
    Invisible,
    Impossible,
    Mortal
};
inline constexpr std::array<int, 12> groupLastLevel{6, 14, 24, 36, 50, 66, 84, 104, 126, 150, 174, 200}; // by Group

class Level : public GameItem
{
    SCENE_CLASS(Level)

public:
    static constexpr GameItemKind Kind{"Level", "L", &GameConfiguration::LevelCounterConfiguration};
    Level() : GameItem(Kind) {}

    // For the screens of the game.
    std::vector<LocalisableText> signNames;
    Ref<engine::Sprite> LevelSelectionIcon;
    bool isBonusLevel = false;
    GameMode mode = GameMode::Campus;
    Group group = Group::Beginner; // by its number; authored only where no group has that

    int StarTotalCount = 3;
    float Star1Target = 10, Star2Target = 15, Star3Target = 20, Star4Target = 25;
    float TimeTarget = 0; // seconds
    int ScoreTarget = 0, CoinTarget = 0;

    float TimeBest = 0; // seconds

    int StarsWon() const { return starsWon; } // bit n - 1 stands for star n
    void SetStarsWon(int stars);
    bool IsStarWon(int starNumber) const { return starsWon & Bit(starNumber); }
    void StarWon(int starNumber, bool isWon);
    int StarsWonCount() const;

    float Progress() const { return progress ? progress->FloatAmount() : 0; } // 0..1
    void SetProgress(float amount);
    float ProgressBest() const { return progress ? progress->FloatAmountBest() : 0; }

    void UpdatePreferences() override;

protected:
    void CustomInitialisation() override;
    void SendAmountChangedMessage(ItemAmount amount, int now, int old) override;

private:
    static int Bit(int starNumber) { return starNumber >= 1 && starNumber <= 31 ? 1 << (starNumber - 1) : 0; }

    int starsWon = 0;
    Counter* progress = nullptr;
};

}
