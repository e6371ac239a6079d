#include "play/results/coming_lesson.h"

#include "core/state/city_level.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/neighbours.h"
#include "economy/reward_data.h"
#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"
#include "levels/level_data_manager.h"
#include "play/kinds/drive_kind.h"
#include "races/challenge_data.h"

SCENE_FIELDS(ComingLesson, sign, title, task, untilPrize, progress, newest)
SCENE_NEEDS(ComingLesson, sign, title, task, untilPrize, progress, newest)
SCENE_FIELDS(ComingRace, title, name, driveOn)
SCENE_NEEDS(ComingRace, title, name, driveOn)

namespace
{

struct ComingPrize
{
    int lessons; // still to be driven for it
    Amount prize;
};

// The nearest one. A group is done by whoever has got past it, a difficulty by whoever has passed all of it, and the last lesson by
// night, or the last extreme one, brings its own. A lesson that was left out brings only that of its difficulty.
ComingPrize NearestPrize(const CampusLevel& next, bool isLeftOut)
{
    const auto keysOf = [](auto what) {
        return Amount{PriceOptions::KEYS, preferences::GetInt(fmt::format("{}_KeysReward", EnumName(what)))};
    };
    const auto [passed, all] = KRVGameConstants::neighbours.LevelsOfDifficulty(next.Difficulty);
    const ComingPrize ofDifficulty{all - passed, keysOf(next.Difficulty)};
    if (isLeftOut) return ofDifficulty;

    std::vector<ComingPrize> prizes;
    const int newest = levels::LastUnlocked(ChapterMode::Career);
    const framework::Group group = LevelOf(ChapterMode::Career, newest)->group;
    const int lastOfGroup = framework::groupLastLevel[static_cast<size_t>(group)];
    if (LevelOf(ChapterMode::Career, lastOfGroup)) // else it ends with a race
        prizes.push_back({lastOfGroup - newest + 1,
                          resources::Load<KeysRewardsData>("FreeRewardData/KeysRewardData")->GroupPrize(group)});
    prizes.push_back(ofDifficulty);
    for (const GameMode mode : {GameMode::Night, GameMode::Extreme})
        if (const Level* last = levels::LastOf(mode); last && last->Number >= newest && last->StarsWonCount() == 0)
            prizes.push_back({last->Number - newest + 1, keysOf(mode)});
    return *std::ranges::min_element(prizes, {}, &ComingPrize::lessons);
}

std::string NextPrize(const CampusLevel& next, bool isLeftOut)
{
    const auto [lessons, prize] = NearestPrize(next, isLeftOut);
    const std::string amount = fmt::format("{}\u00a0<sprite={}>", prize.count, CurrencyOf(prize.currency)->icon);
    std::string text = GlobalLocalisation::FormatText("Result.UntilPrize", {lessons, amount});
    if (KRVGameConstants::IS_FREE_REWARD_AVAILABLE())
        text +=
            "\n" + GlobalLocalisation::GetTextOrKey("Result.GiftInMenu"); // it is offered here only every other time
    return text;
}

}

void ComingLesson::OnStart()
{
    Write();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &ComingLesson::Write);
}

void ComingLesson::Write()
{
    const auto* next = dynamic_cast<const CampusLevel*>(levels::Next());
    Owner().SetActive(next);
    if (!next) return;
    const bool isPassed = next->StarsWonCount() > 0;
    const bool isLeftOut = !isPassed && next->Number < levels::LastUnlocked(ChapterMode::Career);
    sign->sprite = next->GetSprite(GameItem::LocalisableType::SelectionMenu);
    const std::string name = fmt::format("{} · {}", next->Number, next->Name());
    title->SetText(GlobalLocalisation::FormatText(isLeftOut ? "Result.Skipped" : "Result.Coming", {name}));
    task->SetText(next->Description());

    const bool hasOpened = !KRVGameConstants::driveResult.opened.empty(); // which is told in the same place
    const bool isOtherOffered = (isPassed || isLeftOut) && levels::Offered() != next;
    newest->SetActive(isOtherOffered && !hasOpened);
    progress->SetActive(!isOtherOffered && !hasOpened);
    untilPrize->SetText(isPassed ? "" : NextPrize(*next, isLeftOut));
}

void ComingRace::OnStart()
{
    Write();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &ComingRace::Write);
}

void ComingRace::Write()
{
    driveOn->SetActive(!ThisDrive().LeadsOn());
    const auto ladder = ChallengeData::Instance();
    const auto say = [this](const char* key, const std::string& what) {
        title->SetText(GlobalLocalisation::GetTextOrKey(key));
        name->SetText(what);
    };
    const std::vector<int>& open = ladder->challengeLevelsList;
    if (const Level* next = open.empty() ? nullptr : LevelOf(ChapterMode::Challenge, open.front()))
        return say("Challenge.Ready", next->Name());
    if (const ChallengeDataLevels* row = ladder->NextRow())
        return say("Challenge.Next", GlobalLocalisation::FormatText("Challenge.Nextlevel.Text", {row->CareerLevel}));
    say("Challenge.youwon.Text", GlobalLocalisation::GetTextOrKey("Race.GoOn"));
}
