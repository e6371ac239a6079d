#include "ui/rewards/chapter_rewards.h"

#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "economy/reward_data.h"
#include "engine/core/field_types.h"
#include "framework/localisation/global_localisation.h"
#include "levels/level_data_manager.h"
#include "races/challenge_data.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"

using namespace KRVGameConstants;

SCENE_FIELDS(ShowChapterRewardPopup, popup, closed)
SCENE_NEEDS(ShowChapterRewardPopup, popup)
SCENE_OPERATIONS(ShowChapterRewardPopup, CheckForChapterCompleted, WatchVideoToDoubleBlueprints, WatchVideoToDoubleKeys)

namespace
{

Stored<bool> IsPaid(const std::string& name) { return {name + "_rewarded", false}; }

template <class... T>
std::string Title(const char* key, const T&... values)
{
    return GlobalLocalisation::FormatText(key, {values...});
}

int RaceOf(int level) { return level - FirstLevelOf(ChapterMode::Challenge) + 1; } // below 1: it is a lesson

// The last two groups end with races.
bool IsReached(int last)
{
    if (RaceOf(last) < 1) return levels::LastUnlocked(ChapterMode::Career) > last;
    const auto ladder = ChallengeData::Instance();
    return ladder && ladder->RacesWon() >= RaceOf(last);
}

// Of lessons up to the last one that counts. Whoever was led past one of them hears how far he has got.
template <class Lessons>
std::string TitleOf(const std::string& done, int last, const Lessons& areMeant)
{
    const bool isAnyLeftOut = std::ranges::any_of(WorldOf(ChapterMode::Career)->Levels->Items, [&](const auto& lesson) {
        return lesson->Number <= last && areMeant(*lesson) && lesson->StarsWonCount() == 0;
    });
    return isAnyLeftOut ? Title("ChapterReward.Reached", last + 1) : done;
}

std::string TitleOfGroup(int first, int last)
{
    if (RaceOf(last) >= 1) return Title("ChapterReward.Races", RaceOf(last));
    return TitleOf(Title("ChapterReward.Group", first, last), last,
                   [first](const Level& lesson) { return lesson.Number >= first; });
}

}

std::optional<ShowChapterRewardPopup::Due> ShowChapterRewardPopup::NextGroup()
{
    const auto* rewards = resources::Load<KeysRewardsData>("FreeRewardData/KeysRewardData");
    int first = 1;
    for (size_t i = 0; i < groupLastLevel.size(); first = groupLastLevel[i++] + 1)
    {
        const auto group = static_cast<framework::Group>(i);
        const std::string name(EnumName(group));
        if (IsReached(groupLastLevel[i]) && !IsPaid(name))
            return Due{name, TitleOfGroup(first, groupLastLevel[i]), rewards->GroupPrize(group)};
    }
    return {};
}

std::optional<ShowChapterRewardPopup::Due> ShowChapterRewardPopup::NextDifficulty()
{
    for (int i = 0; i <= static_cast<int>(CAMPUSDIFFICULTY::EXPERT); ++i)
    {
        const auto difficulty = static_cast<CAMPUSDIFFICULTY>(i);
        const std::string name(EnumName(difficulty));
        const auto [won, all] = neighbours.LevelsOfDifficulty(difficulty);
        if (all > 0 && won == all && !IsPaid(name))
            return Due{
                name,
                Title("ChapterReward.Difficulty", GlobalLocalisation::GetTextOrKey(fmt::format("Difficulty{}", i))),
                {PriceOptions::KEYS, preferences::GetInt(name + "_KeysReward")}};
    }
    return {};
}

// The last lesson of one brings it.
std::optional<ShowChapterRewardPopup::Due> ShowChapterRewardPopup::NextMode()
{
    for (const GameMode mode : {GameMode::Extreme, GameMode::Night})
    {
        const std::string name(EnumName(mode));
        const Level* last = levels::LastOf(mode);
        if (!last || last->StarsWonCount() == 0 || IsPaid(name)) continue;
        const std::string done = Title("ChapterReward.Difficulty", GlobalLocalisation::GetTextOrKey("Older." + name));
        return Due{name,
                   TitleOf(done, last->Number, [mode](const Level& lesson) { return lesson.mode == mode; }),
                   {PriceOptions::KEYS, preferences::GetInt(name + "_KeysReward")}};
    }
    return {};
}

bool ShowChapterRewardPopup::IsAnyDue() { return NextGroup() || NextDifficulty() || NextMode(); }

void ShowChapterRewardPopup::CheckForChapterCompleted()
{
    if (const Amount last = std::exchange(onScreen, {}); last.count > 0) seen(last);
    std::optional<Due> due = NextGroup();
    if (!due && (due = NextDifficulty())) difficultyWon(due->name);
    if (!due) due = NextMode();
    KRVAdHelper::ToggleBanner(!due);
    if (!due) return closed();
    {
        const preferences::Together reward;
        IsPaid(due->name) = true;
        PayOut(due->prize);
    }
    const Amount& prize = due->prize;
    if (prize.count <= 0) return CheckForChapterCompleted();
    popup->Show(prize, due->title);
    onScreen = prize;
    shown(prize);
}

void ShowChapterRewardPopup::Watch()
{
    popup->WatchVideoToDouble(
        {RewardedAdPlacements::Reward_Video, "chapter_reward", "chapter_reward_double", "rewards"});
}
