#include "engine/audio/audio_system.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/running.h"

namespace engine
{

ENGINE_SYSTEM(AudioSystem, 0)

namespace
{
// Full up to the near distance, then as it fades in the open, and silent from the far distance on.
float GainAt(float distance, const AudioSource& source)
{
    if (distance <= source.nearDistance) return 1;
    return source.nearDistance / distance * (1 - InverseLerp(source.nearDistance, source.farDistance, distance));
}
}

void AudioSystem::Start(Voice voice)
{
    const std::string& group = voice.source->group;
    if (!Groups().empty() && std::ranges::find(groups, group, &MixerGroup::name) == groups.end())
        log::Warning("{}: the mixer has no group \"{}\"", voice.source->Owner().Path(), group);
    voices.push_back(std::move(voice));
}

AudioSystem::Voice* AudioSystem::Find(const AudioSource& source)
{
    auto found = std::ranges::find_if(voices, [&](Voice& v) { return v.source == &source && !v.beside; });
    return found == voices.end() ? nullptr : &*found;
}

void AudioSystem::Stop(const AudioSource& source, bool everything)
{
    std::erase_if(voices, [&](Voice& voice) {
        if (voice.source != &source || (voice.beside && !everything)) return false;
        if (voice.playing) speaker->Stop(voice.playing);
        return true;
    });
}

void AudioSystem::SetPaused(Voice& voice, bool paused)
{
    if (voice.paused == paused) return;
    voice.paused = paused;
    if (voice.playing) speaker->SetPaused(voice.playing, paused);
}

void AudioSystem::SetPosition(Voice& voice, float seconds)
{
    voice.position = Clamp(seconds, 0.0f, voice.sound->Length());
    if (voice.playing) speaker->SetPosition(voice.playing, voice.position);
}

bool AudioSystem::HasEnded(Voice& voice)
{
    const bool isWhole = voice.source && voice.sound && voice.sound->Length() > 0;
    if (isWhole && voice.paused) return false;
    if (isWhole)
    {
        const float length = voice.sound->Length();
        voice.position += time::RealDelta() * std::max(voice.source->pitch, 0.0f);
        if (voice.source->loop && !voice.beside) voice.position = Repeat(voice.position, length);
        if (voice.position < length) return false;
    }
    if (voice.playing) isWhole ? speaker->LetEnd(voice.playing) : speaker->Stop(voice.playing);
    return true;
}

void AudioSystem::OnInput()
{
    std::erase_if(voices, [this](Voice& voice) { return HasEnded(voice); });
}

void AudioSystem::OnFrameDone()
{
    if (!speaker && !time::IsManual() && !std::exchange(wasSpeakerSought, true)) speaker = Speaker::Open();
    if (!speaker) return;

    const auto& listeners = Running<AudioListener>::All();
    const Component* ears = listeners.empty() ? static_cast<Component*>(Camera::Main()) : listeners.back();
    if (ears) speaker->SetListener(ears->Owner().Position(), ears->Owner().Forward(), ears->Owner().Up());
    for (Voice& voice : voices) Hear(voice, ears ? ears->Owner().Position() : Vector3(0));
    speaker->CleanUp();
}

void AudioSystem::Hear(Voice& voice, Vector3 ears)
{
    if (!voice.source || !voice.sound) return;
    const AudioSource& source = *voice.source;
    Speaker::Settings settings;
    settings.gain = source.mute ? 0 : Clamp01(source.volume) * voice.scale * GroupGain(source.group);
    settings.pitch = std::max(source.pitch, 0.01f);
    settings.loop = source.loop && !voice.beside;
    if (source.spatial)
    {
        settings.place = source.Owner().Position();
        settings.gain *= GainAt(glm::distance(*settings.place, ears), source);
    }
    if (voice.playing)
        speaker->Set(voice.playing, settings);
    else if (!voice.paused)
    {
        // One that had to wait for its decoding is not robbed of its beginning.
        constexpr float Late = 0.3f;
        voice.playing = speaker->Play(*voice.sound, voice.position < Late ? 0 : voice.position, settings);
    }
}

void AudioSystem::OnPause(bool paused)
{
    if (speaker) speaker->SetAllPaused(paused);
}

}
