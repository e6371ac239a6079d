#include "vehicle/driving/surrounding_sounds.h"

#include "city/city.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/render/light.h"
#include "framework/game/game_manager.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/rain_sounds.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(SurroundingSounds, road, wind, birds, crickets, town)
SCENE_NEEDS(SurroundingSounds, road, wind, birds, crickets, town)

void SurroundingSounds::OnFrame()
{
    constexpr float QuarterFades = 3; // seconds from one into the next
    constexpr float RoadFull = 90;    // speeds, as the speedometer shows them
    constexpr float WindBegins = 40, WindFull = 130;
    constexpr float Road = 0.28f, Wind = 0.35f, Around = 0.5f; // volumes: the engine is heard above them
    constexpr float BehindGlass = 0.4f, Masked = 0.7f; // what is left of the surroundings; what a fast drive takes

    const auto level = LevelController::Instance();
    const auto views = MyCarCamera::Instance();
    const GameManager* game = GameManager::Instance();
    const bool isDriving = level && level->myCar && time::Scale() > 0; // a photo shows it standing still
    const float speed = isDriving ? level->myCar->speed : 0, effects = game ? game->EffectAudioVolume() : 1;
    const bool isInside = views && views->CurrentCarView() == CarViews::INTERIOR;

    const float share = Clamp01(speed / RoadFull), gust = InverseLerp(WindBegins, WindFull, speed);
    road->volume = effects * Road * share;
    road->pitch = 0.8f + 0.4f * share;
    wind->volume = effects * Wind * gust * gust;

    const float wanted = city::City::IsGreen(Owner().Position()) ? 1.0f : 0.0f;
    green = green < 0 ? wanted : MoveToward(green, wanted, time::Delta() / QuarterFades);
    const float around = effects * Around * (isInside ? BehindGlass : 1) * (1 - Masked * share);
    const bool isNight = Daylight::IsNight(), isWet = RainSounds::IsRaining(), isWinter = SnowCover::IsThere();
    birds->volume = isNight || isWet || isWinter ? 0 : around * green;
    crickets->volume = !isNight || isWet || isWinter ? 0 : around * green;
    town->volume = around * (1 - green);
}
