#include "play/results/coming_lesson.h"

#include "core/state/city_level.h"
#include "core/state/economy.h"
#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"
#include "levels/level_data_manager.h"

SCENE_FIELDS(ComingLesson, sign, title, task, untilPrize, progress, newest)
SCENE_NEEDS(ComingLesson, sign, title, task, untilPrize, progress, newest)

void ComingLesson::OnStart()
{
    Write();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &ComingLesson::Write);
}

void ComingLesson::Write()
{
    const Level* won = SelectedOf<Level>();
    const auto* next = won ? dynamic_cast<const CampusLevel*>(LevelOf(ChapterMode::Career, won->Number + 1)) : nullptr;
    Owner().SetActive(next);
    if (!next) return;
    sign->sprite = next->GetSprite(GameItem::LocalisableType::SelectionMenu);
    const std::string name = fmt::format("{} · {}", next->Number, next->Name());
    title->SetText(GlobalLocalisation::FormatText("Result.Coming", {name}).value_or(""));
    task->SetText(next->Description());

    const bool isWon = next->StarsWonCount() > 0;
    newest->SetActive(isWon);
    progress->SetActive(!isWon);
    if (isWon) return untilPrize->SetText("");
    const int last = std::min(framework::groupLastLevel[static_cast<size_t>(next->group)],
                              LevelDataManager::Instance()->GetLastLevelNumberForDifficulty(next->Difficulty));
    std::string text = GlobalLocalisation::FormatText("Result.UntilPrize", {last - next->Number + 1}).value_or("");
    if (KRVGameConstants::IS_FREE_REWARD_AVAILABLE())
        text +=
            "\n" + GlobalLocalisation::GetTextOrKey("Result.GiftInMenu"); // it is offered here only every other time
    untilPrize->SetText(text);
}
