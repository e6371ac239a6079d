#include "engine/audio/audio_system.h"
#include "engine/render/running.h"

namespace engine
{

SCENE_FIELDS(AudioSource, clip, group, volume, pitch, loop, playOnEnable, mute, spatial, nearDistance, farDistance)
SCENE_OPERATIONS(AudioSource, Play, Pause, Resume, Stop)

namespace
{
AudioSystem& Audio() { return Runtime::Get().GetSystem<AudioSystem>(); }
}

void AudioSource::Play()
{
    Stop();
    if (clip && IsEnabled() && Owner().IsActive()) Audio().Start({.source = this, .sound = clip});
}

void AudioSource::PlayOnce(Sound* sound, float scale)
{
    if (sound && IsEnabled() && Owner().IsActive())
        Audio().Start({.source = this, .sound = sound, .beside = true, .scale = scale});
}

void AudioSource::Pause()
{
    if (auto* voice = Audio().Find(*this)) Audio().SetPaused(*voice, true);
}
void AudioSource::Resume()
{
    if (auto* voice = Audio().Find(*this)) Audio().SetPaused(*voice, false);
}

void AudioSource::Stop() { Audio().Stop(*this, false); }

bool AudioSource::IsPlaying() const
{
    const auto* voice = Audio().Find(*this);
    return voice && !voice->paused;
}

float AudioSource::Position() const
{
    const auto* voice = Audio().Find(*this);
    return voice ? voice->position : 0;
}

void AudioSource::SetPosition(float seconds)
{
    if (auto* voice = Audio().Find(*this)) Audio().SetPosition(*voice, seconds);
}

void AudioSource::OnEnable()
{
    if (playOnEnable) Play();
}
void AudioSource::OnDisable() { Audio().Stop(*this, true); }

void AudioListener::OnEnable() { Running<AudioListener>::Add(*this); }
void AudioListener::OnDisable() { Running<AudioListener>::Remove(*this); }

}
