#include "older/levels/chosen_free_drive.h"

#include "engine/core/field_types.h"
#include "levels/show.h"
#include "older/levels/drives.h"

SCENE_FIELDS(ChosenFreeDrive, daylight, snow)
SCENE_NEEDS(ChosenFreeDrive, daylight)

void ChosenFreeDrive::OnCreate()
{
    struct Weather
    {
        float hour, cloudiness, fogDistance; // metres
        bool snows = false;
    };
    constexpr Weather Kinds[]{{10, 0.4f, 600}, {18.2f, 0.3f, 600}, {21, 0.4f, 600}, {9, 1, 45}, {11, 1, 250, true}};
    const int kind = older_drives::freeDrive;
    const Weather& chosen = Kinds[kind >= 1 && kind <= std::ssize(Kinds) ? kind - 1 : 0];
    daylight->hour = chosen.hour;
    daylight->cloudiness = chosen.cloudiness;
    daylight->fogDistance = chosen.fogDistance;
    Show(snow, chosen.snows);
}
