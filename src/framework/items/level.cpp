#include "framework/items/level.h"

#include "engine/ui/sprite.h"
#include "framework/items/item_messages.h"

namespace framework
{

SCENE_FIELDS(Level, signNames, LevelSelectionIcon, isBonusLevel, mode, group, StarTotalCount, Star1Target, Star2Target,
             Star3Target, Star4Target, TimeTarget, ScoreTarget, CoinTarget)

void Level::CustomInitialisation()
{
    const auto last = std::ranges::lower_bound(groupLastLevel, Number);
    if (last != groupLastLevel.end()) group = static_cast<Group>(last - groupLastLevel.begin());
    progress = GetCounter("Progress");
    starsWon = GetSetting("SW", 0);
    TimeBest = GetSetting("TimeBest", 0.0f);
}

void Level::UpdatePreferences()
{
    GameItem::UpdatePreferences();
    SetSetting("SW", starsWon);
    SetSetting("TimeBest", TimeBest);
}

void Level::SetStarsWon(int stars)
{
    const int old = std::exchange(starsWon, stars);
    if (IsInitialised() && stars != old) GameManager::SafeQueueMessage(StarsWonMessage(*this, stars, old));
}

void Level::StarWon(int starNumber, bool isWon)
{
    SetStarsWon(isWon ? starsWon | Bit(starNumber) : starsWon & ~Bit(starNumber));
}

int Level::StarsWonCount() const
{
    int count = 0;
    for (int star = 1; star <= StarTotalCount; ++star) count += IsStarWon(star);
    return count;
}

void Level::SetProgress(float amount)
{
    if (progress) progress->Set(amount);
}

void Level::SendAmountChangedMessage(ItemAmount amount, int now, int old)
{
    QueueAmountChangedMessage(*this, amount, now, old);
}

}
