// The page of the settings that is about sound. Its sliders and switches call it; what they change is heard and kept at once.
#pragma once

#include "engine/audio/audio.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

class SoundControl : public Component
{
    COMPONENT(SoundControl)

public:
    Ref<Slider> SfxSlider, MusicSlider, EngineSlider; // 0..1
    Ref<Slider> MasterSoundSlider;                    // decibels
    Ref<Toggle> SoundON, SoundOFF;                    // two that exclude each other, or one of them alone
    Ref<AudioSource> effectSample, engineSample;      // let the player hear what the sliders do

    void MusicVolumeChanged(float value);
    void SfxVolumeChanged(float value);
    void EngineVolumeChanged(float value);
    void MasterVolumeChanged(float decibels);
    void SoundOn(bool toggleON);
    void SoundOff(bool toggleON);

private:
    void OnEnable() override;
    void LetHear(const Ref<AudioSource>& sample, float volume) const;
};
