// The volumes of music and effects, and the sources that play effects.

#include "engine/audio/audio.h"
#include "engine/core/random.h"
#include "framework/game/game_manager.h"
#include "framework/game/game_messages.h"
#include "framework/preferences/preferences_factory.h"

namespace framework
{

// The first source of the manager's object plays the music, the others the effects.
void GameManager::SetupAudio()
{
    for (AudioSource* source : Owner().GetAll<AudioSource>())
        if (!BackGroundAudioSource)
            BackGroundAudioSource = source;
        else
            EffectAudioSources.push_back(source);
    float music = BackGroundAudioSource ? BackGroundAudioSource->volume : 1;
    float effects = EffectAudioSources.empty() ? 1 : EffectAudioSources[0]->volume;
    SetBackGroundAudioVolume(PreferencesFactory::GetFloat("BackGroundAudioVolume", music));
    SetEffectAudioVolume(PreferencesFactory::GetFloat("EffectAudioVolume", effects));
}

void GameManager::SetBackGroundAudioVolume(float volume, bool isKept)
{
    float old = std::exchange(backGroundAudioVolume, volume);
    if (BackGroundAudioSource) BackGroundAudioSource->volume = volume;
    if (isKept) PreferencesFactory::SetFloat("BackGroundAudioVolume", volume);
    if (IsInitialised && !Approximately(old, volume))
        messenger.QueueMessage(BackgroundVolumeChangedMessage(volume, old));
}

void GameManager::SetEffectAudioVolume(float volume)
{
    float old = std::exchange(effectAudioVolume, volume);
    for (auto& source : EffectAudioSources)
        if (source) source->volume = volume;
    PreferencesFactory::SetFloat("EffectAudioVolume", volume);
    if (IsInitialised && !Approximately(old, volume)) messenger.QueueMessage(EffectVolumeChangedMessage(volume, old));
}

void GameManager::PlayEffect(Sound* clip, float pitchLow, float pitchHigh)
{
    auto idle = std::ranges::find_if(EffectAudioSources, [](auto& s) { return s && !s->IsPlaying(); });
    AudioSource* source = idle == EffectAudioSources.end() ? nullptr : idle->Get();
    if (!source)
    {
        source = &Owner().Add<AudioSource>();
        source->playOnEnable = false;
        source->volume = effectAudioVolume;
        if (!EffectAudioSources.empty() && EffectAudioSources[0]) source->group = EffectAudioSources[0]->group;
        EffectAudioSources.push_back(source);
    }
    source->clip = clip;
    source->pitch = random::Float(pitchLow, pitchHigh);
    source->Play();
}

}
