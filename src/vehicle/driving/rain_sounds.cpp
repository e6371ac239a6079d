#include "vehicle/driving/rain_sounds.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/physics.h"
#include "vehicle/cameras/my_car_camera.h"

SCENE_FIELDS(RainSounds, outside, onRoof)
SCENE_NEEDS(RainSounds, outside, onRoof)

// A tunnel or a hall, and not a lamp.
bool RainSounds::IsCovered()
{
    constexpr float OverTheCar = 12, Roof = 9, Soon = 0.4f; // metres below the rain and above that, seconds
    const bool isBelow = physics::Raycast({Owner().Position() - Up * OverTheCar, Up}, Roof).has_value();
    covered = isBelow ? covered + time::Delta() : 0;
    return covered > Soon;
}

void RainSounds::OnFrame()
{
    const auto views = MyCarCamera::Instance();
    const bool isInside = views && views->CurrentCarView() == CarViews::INTERIOR,
               isSilent = IsCovered() || time::Scale() == 0;
    outside->mute = isSilent || isInside;
    onRoof->mute = isSilent || !isInside;
}
