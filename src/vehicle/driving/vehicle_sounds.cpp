// The engine of a car, and what its tyres do to the ground.

#include "city/city.h"
#include "core/state/settings.h"
#include "engine/core/time.h"
#include "framework/game/game_manager.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{

// Metres per second that a tyre slides sideways. In a bend that is driven well it stays below 1.
constexpr float Squeals = 2.5f, Smokes = 3;
constexpr float RollsAloud = 5; // on loose ground, as the speedometer shows it
constexpr float Rolling = 0.5f; // part of the full volume

float PlayersVolume()
{
    const GameManager* game = GameManager::Instance();
    return game ? game->EffectAudioVolume() : 1;
}

// Of the engine, as the gear asks for them. A change of gear is heard at once, while motorRPM takes its time.
float HeardRPM(const VehicleControl& car)
{
    constexpr float Highest = 5500;
    if (car.NeutralGear || (car.brake && car.currentGear < 2)) return std::min(car.motorRPM, car.carSetting.shiftUpRPM);
    float sum = 0;
    int driven = 0;
    for (const VehicleControl::WheelComponent& wheel : car.wheels)
        if (wheel.drive) sum += wheel.collider->Rpm(), ++driven;
    return std::min(std::abs(sum / std::max(driven, 1) * car.carSetting.gears[car.currentGear]), Highest);
}

void Take(AudioSource& source, Sound* clip)
{
    if (source.clip == clip) return;
    source.Stop();
    source.clip = clip;
}

}

void VehicleControl::MakeDust(WheelComponent& wheel)
{
    Object& object = Instantiate(*carParticles.brakeParticlePerfab, &Owner());
    object.name = "WheelParticle";
    object.SetPosition(wheel.wheel->Position());
    wheel.dust = object.GetInChildren<ParticleEmitter>();
    auto& tyre = object.Add<AudioSource>();
    tyre.group = "SFX";
    tyre.spatial = true;
    tyre.nearDistance = 8; // the camera behind the car hears it well
    tyre.farDistance = 50;
    tyre.volume = 0;
    wheel.tyre = tyre;
}

void VehicleControl::WhirlUpDust(WheelComponent& wheel, const WheelHit& hit)
{
    if (!carParticles.brakeParticlePerfab) return;
    if (!wheel.dust) MakeDust(wheel);
    if (!wheel.dust || !hit.collider) return;
    const float slide = std::abs(hit.sidewaysSlip);
    const Object& under = hit.collider->Owner();
    const bool isPaved = under.HasTag("grass") && city::City::IsPaved(hit.point);
    const std::string_view kind = isPaved ? "street" : std::string_view(under.tag);
    bool isLoose = false;
    for (const HitGround& ground : carSetting.hitGround)
    {
        if (ground.tag != kind) continue;
        if ((brake || slide > Squeals) && speed > 1)
            Take(*wheel.tyre, ground.brakeSound);
        else if (!wheel.tyre->IsPlaying())
            Take(*wheel.tyre, ground.groundSound);
        wheel.dust->color = ground.brakeColor;
        isLoose = ground.grounded;
    }

    const bool rolls = isLoose && speed > RollsAloud && !brake;
    const bool slides = (brake || slide > Smokes) && speed > 1;
    if (rolls || (slides && (accel < 0 || wheel.isRear)))
    {
        wheel.dust->emits = true;
        wheel.tyre->volume = PlayersVolume() * (rolls ? Rolling : 1);
        if (!wheel.tyre->IsPlaying()) wheel.tyre->Play();
    }
    else if (!slides)
    {
        wheel.dust->emits = false;
        wheel.tyre->volume = Lerp(wheel.tyre->volume, 0, time::Delta() * 10);
    }
}

void VehicleControl::SoundEngine()
{
    constexpr float Follows = 0.15f; // part of the way in a step
    constexpr float Bend = 1.5f;     // the higher, the deeper a change of gear is heard to fall
    const float revs = (HeardRPM(*this) - carSetting.idleRPM) / (carSetting.shiftUpRPM - carSetting.idleRPM);
    const float wanted = Clamp(1 + initialPitch * std::pow(std::max(revs, 0.0f), Bend), 1.0f, 10.0f);
    Pitch = wanted == 1 ? 1 : Lerp(Pitch, wanted, Follows);
    shiftTime = MoveToward(shiftTime, 0, 0.1f);
    const auto& [idle, low, high, switchGear, crash] = carSounds;
    if (!idle || !low || !high) return;
    const bool stands = Pitch == 1;
    const bool pulls = !stands && (Pitch > PitchDelay || accel > 0) && shiftTime == 0;
    idleVolume = Lerp(idleVolume, stands ? 1 : std::max(1.8f - Pitch, 0.0f), 0.1f);
    lowVolume = Lerp(lowVolume, pulls ? 0 : 0.5f, pulls ? 0.2f : 0.1f);
    highVolume = Lerp(highVolume, pulls ? 1 : 0, stands || pulls ? 0.1f : 0.2f);
    if (!stands) low->pitch = high->pitch = PitchDelay = Pitch;
}

// Sounds go on while the game stands still: a paused car is silent, and so is one on show.
void VehicleControl::OnFrame()
{
    const bool isSilent = time::Scale() == 0 || IsOnShow();
    for (const WheelComponent& wheel : wheels)
        if (wheel.tyre) wheel.tyre->mute = isSilent;
    const float asked = std::sqrt(KRVGameConstants::EngineVolume); // half of a slider's way sounds half as loud
    const float full = isSilent || !IsEngineOn() ? 0 : PlayersVolume() * asked;
    if (carSounds.IdleEngine) carSounds.IdleEngine->volume = full * idleVolume;
    if (carSounds.LowEngine) carSounds.LowEngine->volume = full * lowVolume;
    if (carSounds.HighEngine) carSounds.HighEngine->volume = full * highVolume;
}

bool VehicleControl::IsEngineOn()
{
    const auto level = LevelController::Instance();
    return !level || level->engineStarted;
}

void VehicleControl::CarCrashed()
{
    lowVolume = highVolume = 0;
    if (carSounds.CrashSound) carSounds.CrashSound->Play();
}
