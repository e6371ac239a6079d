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
    GameManager::SafeAddListener(this, &DriveOnButton::LanguageChanged);
}

bool DriveOnButton::LanguageChanged(const LocalisationChangedMessage&)
{
    Write();
    return true;
}

void DriveOnButton::Write() const
{
    label->SetText(
        GlobalLocalisation::FormatText("Menu.DriveOn", {levels::LastUnlocked(ChapterMode::Career)}).value_or(""));
}

void DriveOnButton::OnClick()
{
    KRVGameConstants::levelFromSource = "drive_on";
    levels::Load(levels::LastUnlocked(ChapterMode::Career), ChapterMode::Career);
}
