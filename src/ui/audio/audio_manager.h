// What the game's mixer does as a whole: silence behind other windows, music of the menus or of the road, and the engine of the
// player's car, which comes up when the player drives and goes down, to the music's favour, when the car stands idle.
#pragma once

#include "engine/audio/audio.h"
#include "framework/game/singleton.h"

class AudioManager : public SingletonPersistant<AudioManager>
{
    COMPONENT(AudioManager)

public:
    std::vector<Ref<Sound>> BGAudio; // music of the menus
    Ref<Sound> honkAudio, blipAudio;

    float timeToFadeInOut = 1; // seconds
    float timeToUserIdle = 3;  // seconds without a pedal after which the car is looked at
    // Levels that the two fade between, 0..1
    float minBGVolume = 0.5f, maxBGVolume = 1, minSFXVolume = 0.5f, maxSFXVolume = 1;

    void MuteSfx(bool isOn);         // those of the road; buttons and prizes are always heard
    void FollowEffectVolume() const; // the player has changed it
    void MuteMusic(bool isOn);       // that of the menus; the road's comes in its place
    void UserActionHappened();       // a pedal was pressed
    void UserIsIdle();
    void FadeInOutCarSoundSFX(bool fadeIn);

private:
    void GameSetup() override;
    void OnStart() override;
    void OnFocus(bool focused) override;
    void OnPause(bool paused) override;
    void AudioDefaultValuesSetForFadeInSFX();
    Routine Fade(float music, float engine);

    bool isRoadSilent = false;
    bool isFadeInSFX = false; // the engine is up
    bool wasEngineUp = false; // before the pause
    RoutineHandle fade;
};
