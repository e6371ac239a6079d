/*
 * Copies what was opened or won in the career and the challenge into the stored numbers that the
 * older buttons read, and raises a number only where the new one is higher.
 */
#include "older/levels/older_progress.h"

#include "levels/level_data_manager.h"
#include "races/challenge_data.h"

namespace
{

constexpr int MostStars = 3;

// A race has no stars: it is won or not.
int ReachedInRace(int race)
{
    // A won race gives 4, the same as a level with three stars; one in the ladder's list is merely
    // open.
    if (preferences::GetInt(fmt::format("M_L_{}_Win", race)) == 1) return MostStars + 1;
    const auto ladder = ChallengeData::Instance();
    return ladder && std::ranges::count(ladder->challengeLevelsList, race) > 0 ? 1 : 0;
}

int ReachedIn(const Level& level, ChapterMode chapter)
{
    if (chapter == ChapterMode::Challenge) return ReachedInRace(level.Number - FirstLevelOf(chapter) + 1);
    // Stars count even where the level is not marked as unlocked.
    return level.IsUnlocked || level.StarsWonCount() > 0 ? level.StarsWonCount() + 1 : 0;
}

}

void older_progress::CatchUp()
{
    const preferences::Together all;
    for (const ChapterMode chapter : {ChapterMode::Career, ChapterMode::Challenge})
        if (const World* world = WorldOf(chapter); world && world->Levels)
            for (const auto& level : world->Levels->Items)
                if (const int reached = ReachedIn(*level, chapter); reached > Of(level->Number))
                    Of(level->Number) = reached;
}
