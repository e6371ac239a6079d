#include "vehicle/driving/handle_audio_listeners_on_pause.h"

#include "engine/core/field_types.h"
#include "vehicle/driving/car_sound_settings.h"

SCENE_FIELDS(HandleAudioListenersOnPause, audioListeners)

void HandleAudioListenersOnPause::OnCreate()
{
    const auto car = CarSoundSettings::Instance();
    if (!car) return;
    for (const Ref<AudioSource>& source : {car->Idle, car->Gear, car->Low, car->High, car->Crash})
        audioListeners.push_back(source);
}

void HandleAudioListenersOnPause::Switch(bool on)
{
    for (const Ref<AudioSource>& source : audioListeners)
        if (source) source->SetEnabled(on);
}
