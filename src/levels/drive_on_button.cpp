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
    const int newest = levels::LastUnlocked(ChapterMode::Career);
    const auto firstBelow = [newest](int stars, int from) { // 0: there is none
        for (int number = from; number <= newest; ++number)
            if (const Level* level = LevelOf(ChapterMode::Career, number); level && level->StarsWonCount() < stars)
                return number;
        return 0;
    };
    const char* key = "Menu.DriveOn";
    lesson = newest;
    if (firstBelow(1, newest) == 0) // the last one is passed, but others may have been left out
        for (const auto& [stars, way] : {std::pair(1, "Menu.DriveOn"), {3, "Menu.MoreStars"}})
            if (const int found = firstBelow(stars, 1))
            {
                lesson = found;
                key = way;
                break;
            }
    label->SetText(GlobalLocalisation::FormatText(key, {lesson}));
}

void DriveOnButton::OnClick()
{
    KRVGameConstants::levelFromSource = "drive_on";
    levels::Load(lesson, ChapterMode::Career);
}
