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
    Write();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &DriveOnButton::Write);
}

void DriveOnButton::Write()
{
    const auto lacksStars = [](int number, int least) {
        const Level* level = LevelOf(ChapterMode::Career, number);
        return level && level->StarsWonCount() < least;
    };
    lesson = levels::LastUnlocked(ChapterMode::Career);
    const char* key = "Menu.DriveOn";
    if (!lacksStars(lesson, 1))
        for (int number = 1; number <= lesson; ++number)
            if (lacksStars(number, 3))
            {
                lesson = number;
                key = "Menu.MoreStars";
                break;
            }
    label->SetText(GlobalLocalisation::FormatText(key, {lesson}));
}

void DriveOnButton::OnClick()
{
    KRVGameConstants::levelFromSource = "drive_on";
    levels::Load(lesson, ChapterMode::Career);
}
