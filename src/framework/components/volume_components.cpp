#include "framework/components/volume_components.h"

#include "engine/audio/audio.h"
#include "engine/core/field_types.h"

namespace framework
{

SCENE_FIELDS(CopyBackgroundVolume, Multiplier)
SCENE_FIELDS(CopyGlobalEffectVolume, Multiplier)
SCENE_FIELDS(StartStopBackgroundMusic, Enable, Disable)

namespace
{
void SetVolume(engine::Component& component, float volume)
{
    if (auto* source = component.Get<engine::AudioSource>()) source->volume = volume;
}
}

void CopyBackgroundVolume::OnEnable()
{
    if (GameManager* game = GameManager::Instance()) SetVolume(*this, Multiplier * game->BackGroundAudioVolume());
    RunOnMessage::OnEnable();
}

bool CopyBackgroundVolume::RunMethod(const BackgroundVolumeChangedMessage& message)
{
    SetVolume(*this, Multiplier * message.New);
    return true;
}

void CopyGlobalEffectVolume::OnEnable()
{
    if (GameManager* game = GameManager::Instance()) SetVolume(*this, Multiplier * game->EffectAudioVolume());
    RunOnMessage::OnEnable();
}

bool CopyGlobalEffectVolume::RunMethod(const EffectVolumeChangedMessage& message)
{
    SetVolume(*this, Multiplier * message.New);
    return true;
}

void StartStopBackgroundMusic::Apply(ModeType mode)
{
    GameManager* game = GameManager::Instance();
    engine::AudioSource* music = game ? game->BackGroundAudioSource.Get() : nullptr;
    if (!music) return;
    if (mode == ModeType::Play && !music->IsPlaying()) music->Play();
    if (mode == ModeType::Stop) music->Stop();
}

}
