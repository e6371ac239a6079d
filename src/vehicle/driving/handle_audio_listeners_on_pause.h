// Silences the car while its object is shown, such as the window of a pause.
#pragma once

#include "engine/audio/audio.h"
#include "engine/core/object.h"

class HandleAudioListenersOnPause : public Component
{
    COMPONENT(HandleAudioListenersOnPause)

public:
    std::vector<Ref<AudioSource>> audioListeners; // and what the scene adds to them

private:
    void OnCreate() override;
    void OnEnable() override { Switch(false); }
    void OnDisable() override { Switch(true); }
    void Switch(bool on);
};
