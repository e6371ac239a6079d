#include "vehicle/driving/rain_sounds.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "vehicle/cameras/my_car_camera.h"

SCENE_FIELDS(RainSounds, outside, onRoof)
SCENE_NEEDS(RainSounds, outside, onRoof)

void RainSounds::OnFrame()
{
    const auto views = MyCarCamera::Instance();
    const bool isInside = views && views->CurrentCarView() == CarViews::INTERIOR, isPaused = time::Scale() == 0;
    outside->mute = isPaused || isInside;
    onRoof->mute = isPaused || !isInside;
}
