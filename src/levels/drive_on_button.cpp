#include "levels/drive_on_button.h"

#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"
#include "levels/level_data_manager.h"

SCENE_FIELDS(DriveOnButton, label)
SCENE_NEEDS(DriveOnButton, label)

void DriveOnButton::OnStart()
{
    OnButtonClick::OnStart();
    if (const Level* offered = levels::Offered()) lesson = offered->Number;
    Write();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &DriveOnButton::Write);
}

void DriveOnButton::Write()
{
    const Level* offered = LevelOf(ChapterMode::Career, lesson);
    const bool isForStars = offered && offered->IsStarWon(1) && !offered->IsStarWon(3);
    label->SetText(GlobalLocalisation::FormatText(isForStars ? "Menu.MoreStars" : "Menu.DriveOn", {lesson}));
}

void DriveOnButton::OnClick()
{
    KRVGameConstants::levelFromSource = "drive_on";
    levels::Load(lesson, ChapterMode::Career);
}
