#include "framework/components/volume_components.h"

#include "engine/core/field_types.h"

namespace framework
{

SCENE_FIELDS(CopyBackgroundVolume, Multiplier)
SCENE_FIELDS(CopyGlobalEffectVolume, Multiplier)
SCENE_FIELDS(StartStopBackgroundMusic, Enable, Disable)

void StartStopBackgroundMusic::Apply(ModeType mode)
{
    GameManager* game = GameManager::Instance();
    AudioSource* music = game ? game->BackGroundAudioSource.Get() : nullptr;
    if (!music) return;
    if (mode == ModeType::Play && !music->IsPlaying()) music->Play();
    if (mode == ModeType::Stop) music->Stop();
}

}
