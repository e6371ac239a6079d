#include "vehicle/engine_hum.h"

#include "engine/core/time.h"
#include "framework/game/game_manager.h"
#include "vehicle/vehicle_control.h"

SCENE_FIELDS(EngineHum, recordedRPM, volume)

namespace
{
constexpr float IdleRPM = 800, HighestRPM = 3600;
constexpr float Coasting = 0.45f; // part of the volume that is left without gas
constexpr float PedalTime = 0.2f; // seconds from no gas to full gas
}

void EngineHum::OnFrame()
{
    auto* source = Get<AudioSource>();
    const auto* car = Owner().GetInParents<VehicleControl>();
    if (!source || !car) return;
    const float pedal = car->currentGear == 0 ? -car->accelBack : car->accelFwd;
    gas = MoveToward(gas, pedal, time::Delta() / PedalTime);
    source->pitch = Clamp(car->motorRPM, IdleRPM, HighestRPM) / recordedRPM;

    const framework::GameManager* game = framework::GameManager::Instance();
    const bool isPaused = time::Scale() == 0;
    source->volume = isPaused ? 0 : volume * Lerp(Coasting, 1, gas) * (game ? game->EffectAudioVolume() : 1);
}
