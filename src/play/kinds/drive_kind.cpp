#include "play/kinds/drive_kind.h"

#include "core/state/progress.h"
#include "play/kinds/free_drive.h"
#include "play/kinds/race.h"

DriveKind& ThisDrive()
{
    static DriveKind lesson;
    static Race race;
    static FreeDriving freeDrive;
    if (drive::IsRace()) return race;
    return drive::IsFree() ? freeDrive : lesson;
}
