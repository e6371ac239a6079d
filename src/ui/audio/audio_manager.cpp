#include "ui/audio/audio_manager.h"

#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "framework/game/game_manager.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/drive/level_sound.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(AudioManager, BGAudio, honkAudio, blipAudio, timeToFadeInOut, timeToUserIdle, minBGVolume, maxBGVolume,
             minSFXVolume, maxSFXVolume)
SCENE_OPERATIONS(AudioManager, MuteSfx, MuteMusic, UserActionHappened, UserIsIdle, FadeInOutCarSoundSFX)

namespace
{
constexpr float Silence = -80; // decibels
constexpr float IdleSpeed = 2; // as the speedometer shows it

// Decibels of a slider's 0..1; full is a little above the recording.
float SliderDecibels(float level) { return level * 63 - 60; }

void SetMaster(bool isOn) { mixer::SetLevel("MasterVolume", isOn ? KRVGameConstants::MasterVolume.Get() : Silence); }
}

void AudioManager::GameSetup()
{
    SingletonPersistant::GameSetup();
    Cars::honkAudio = honkAudio;
    Cars::blipAudio = blipAudio;
    level_sound::muteEffects.Add(this, &AudioManager::MuteSfx);
    LevelController::levelBegan.Add(this, &AudioManager::AudioDefaultValuesSetForFadeInSFX);
}

void AudioManager::OnStart()
{
    SetMaster(true);
    FollowEffectVolume();
}
void AudioManager::OnFocus(bool focused) { SetMaster(focused); }
void AudioManager::OnPause(bool paused) { SetMaster(!paused); }

void AudioManager::MuteSfx(bool isOn)
{
    isRoadSilent = isOn;
    FollowEffectVolume();
    // Music plays in a pause, and the engine comes back after it.
    if (isOn) wasEngineUp |= isFadeInSFX;
    if (LevelController::Instance() && (isOn || wasEngineUp)) FadeInOutCarSoundSFX(!isOn);
    if (!isOn) wasEngineUp = false;
}

void AudioManager::FollowEffectVolume() const
{
    const auto game = GameManager::Instance();
    const float level = SliderDecibels(game ? game->EffectAudioVolume() : 1);
    mixer::SetLevel("InterfaceVolume", level);
    mixer::SetLevel("SFXVolume", isRoadSilent ? -60 : level);
}

void AudioManager::MuteMusic(bool isOn)
{
    constexpr bool IsKept = false; // the next start has its music, also where this one ends before
    GameManager::Instance()->SetBackGroundAudioVolume(isOn ? 0 : KRVGameConstants::MusicVolume.Get(), IsKept);
    mixer::SetLevel("GameMusicVolume", isOn ? 0 : Silence);
}

void AudioManager::AudioDefaultValuesSetForFadeInSFX()
{
    isFadeInSFX = wasEngineUp = false;
    fade.Stop();
    mixer::SetLevel("GameMusicVolume", 0);
    mixer::SetLevel("EngineVolume", Silence);
}

void AudioManager::UserActionHappened()
{
    if (!LevelController::Instance() || isFadeInSFX) return;
    CancelCall("UserIsIdle");
    CallEvery("UserIsIdle", timeToUserIdle, timeToUserIdle);
    FadeInOutCarSoundSFX(true);
}

void AudioManager::UserIsIdle()
{
    const auto level = LevelController::Instance();
    if (level && level->myCar && level->myCar->speed < IdleSpeed) FadeInOutCarSoundSFX(false);
}

void AudioManager::FadeInOutCarSoundSFX(bool fadeIn)
{
    if (isFadeInSFX == fadeIn) return;
    isFadeInSFX = fadeIn;
    fade.Stop();
    fade = StartRoutine(fadeIn ? Fade(minBGVolume, maxSFXVolume) : Fade(maxBGVolume, minSFXVolume));
}

// In real time: a pause does not hold it.
Routine AudioManager::Fade(float music, float engine)
{
    const float musicStart = mixer::Level("GameMusicVolume"), engineStart = mixer::Level("EngineVolume");
    const double start = time::RealNow();
    for (float t = 0; t < 1; co_await NextFrame())
    {
        t = Clamp01(static_cast<float>(time::RealNow() - start) / timeToFadeInOut);
        mixer::SetLevel("GameMusicVolume", Lerp(musicStart, music * 80 - 80, t));
        mixer::SetLevel("EngineVolume", Lerp(engineStart, engine * 80 - 80, t));
    }
}
