#include "ui/rewards/chapter_rewards.h"

#include "core/state/drive_result.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "economy/reward_data.h"
#include "engine/core/field_types.h"
#include "framework/localisation/global_localisation.h"
#include "levels/level_data_manager.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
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

// The last two groups end with races.
bool IsReached(int last)
{
    const int race = last - FirstLevelOf(ChapterMode::Challenge) + 1;
    return race > 0 ? preferences::GetInt(fmt::format("M_L_{}_Win", race)) == 1
                    : levels::LastUnlocked(ChapterMode::Career) > last;
}

// Whoever was led past one of them hears how far he has got.
std::string TitleOfGroup(int first, int last)
{
    const int race = last - FirstLevelOf(ChapterMode::Challenge) + 1;
    if (race > 0) return Title("ChapterReward.Races", race);
    for (int number = first; number <= last; ++number)
        if (const Level* lesson = LevelOf(ChapterMode::Career, number); lesson && lesson->StarsWonCount() == 0)
            return Title("ChapterReward.Reached", last + 1);
    return Title("ChapterReward.Group", first, last);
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

// Its last lesson was won just now.
std::optional<ShowChapterRewardPopup::Due> ShowChapterRewardPopup::NextMode()
{
    if (gameMode != GameMode::Extreme && gameMode != GameMode::Night) return {};
    const std::string name(EnumName(gameMode.Get()));
    const Level* level = SelectedOf<Level>();
    const auto* world = SelectedOf<World>();
    const bool isLast = level && world && std::ranges::none_of(world->Levels->Items, [&](const auto& other) {
                            return other->mode == gameMode && other->Number > level->Number;
                        });
    if (!isLast || !driveResult.Level_win_lose || IsPaid(name)) return {};
    return Due{name,
               Title("ChapterReward.Difficulty", GlobalLocalisation::GetTextOrKey("Older." + name)),
               {PriceOptions::KEYS, preferences::GetInt(name + "_KeysReward")}};
}

bool ShowChapterRewardPopup::IsAnyDue() { return NextGroup() || NextDifficulty() || NextMode(); }

void ShowChapterRewardPopup::CheckForChapterCompleted()
{
    std::optional<Due> due = NextGroup();
    if (!due) due = NextDifficulty();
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
    KRVFirebaseEventsManager::LevelEvent("chapter_reward_popup")
        .With("action", "shown")
        .With(std::string(CurrencyOf(prize.currency)->word), prize.count)
        .Send();
}

void ShowChapterRewardPopup::Watch()
{
    popup->WatchVideoToDouble(
        {RewardedAdPlacements::Reward_Video, "chapter_reward", "chapter_reward_double", "rewards"});
}
