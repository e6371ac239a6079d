#include "ui/audio/sound_control.h"

#include "core/state/settings.h"
#include "engine/audio/audio.h"
#include "engine/core/field_types.h"
#include "engine/ui/segmented_control.h"
#include "framework/game/game_manager.h"
#include "services/firebase_helper.h"
#include "ui/audio/audio_manager.h"

SCENE_FIELDS(SoundControl, SfxSlider, MusicSlider, EngineSlider, MasterSoundSlider, SoundON, SoundOFF, effectSample,
             engineSample)
SCENE_OPERATIONS(SoundControl, MusicVolumeChanged, SfxVolumeChanged, EngineVolumeChanged, MasterVolumeChanged, SoundOn,
                 SoundOff)

using KRVGameConstants::EngineVolume, KRVGameConstants::MasterVolume, KRVGameConstants::MusicVolume;

namespace
{
constexpr float SoundIsOff = -80; // decibels of the whole game

// The page tells which control was used, and for a slider whether it is still heard.
void TellTap(const char* button, std::optional<float> volume = {})
{
    AnalyticsEvent tap("tap_screen_button");
    tap.With("source", "sounds");
    if (volume) tap.With(button, *volume > 0 ? "on" : "off");
    tap.With("button_name", button).Send();
}
}

void SoundControl::OnEnable()
{
    const auto game = GameManager::Instance();
    if (SfxSlider) SfxSlider->SetSilently(game->EffectAudioVolume());
    if (MusicSlider) MusicSlider->SetSilently(game->BackGroundAudioVolume());
    if (EngineSlider) EngineSlider->SetSilently(EngineVolume);
    if (MasterSoundSlider) MasterSoundSlider->SetSilently(MasterVolume);
    const bool isOn = MasterVolume > SoundIsOff;
    if (SoundON) SoundON->SetSilently(isOn);
    if (SoundOFF) SoundOFF->SetSilently(!isOn);
    if (SegmentedControl* both = SoundOFF ? SoundOFF->Owner().GetInParents<SegmentedControl>() : nullptr)
        both->SelectSilently(isOn ? 0 : 1); // else it would put them back to how it begins
    mixer::SetLevel("MasterVolume", MasterVolume);
}

void SoundControl::MusicVolumeChanged(float value)
{
    GameManager::Instance()->SetBackGroundAudioVolume(value);
    MusicVolume = value;
    TellTap("music", value);
}

void SoundControl::SfxVolumeChanged(float value)
{
    GameManager::Instance()->SetEffectAudioVolume(value);
    if (const auto audio = AudioManager::Instance()) audio->FollowEffectVolume();
    LetHear(effectSample, value);
    TellTap("sfx", value);
}

void SoundControl::EngineVolumeChanged(float value)
{
    EngineVolume = value; // the car follows it
    LetHear(engineSample, value * GameManager::Instance()->EffectAudioVolume());
}

// The game behind the settings is silent.
void SoundControl::LetHear(const Ref<AudioSource>& sample, float volume) const
{
    if (!sample) return;
    sample->volume = volume;
    if (!sample->IsPlaying()) sample->Play();
}

void SoundControl::MasterVolumeChanged(float decibels)
{
    MasterVolume = decibels;
    mixer::SetLevel("MasterVolume", decibels);
}

void SoundControl::SoundOn(bool toggleON)
{
    if (!toggleON) return;
    TellTap("sound_on");
    MasterVolumeChanged(0);
}

void SoundControl::SoundOff(bool toggleON)
{
    if (!toggleON) return;
    TellTap("sound_off");
    MasterVolumeChanged(SoundIsOff);
}
