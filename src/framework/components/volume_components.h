// Sound sources of a scene that keep to the player's volumes, and the music that a scene wants.
#pragma once

#include "engine/audio/audio.h"
#include "framework/game/game_messages.h"
#include "framework/messaging/run_on_message.h"

namespace framework
{

// Its object's sound source is as loud as the player wants the game's sounds of one kind, times a factor.
template <class VolumeChanged, float (GameManager::*Volume)() const>
class CopyVolume : public RunOnMessage<VolumeChanged>
{
public:
    float Multiplier = 1;

protected:
    void OnEnable() override
    {
        Copy();
        RunOnMessage<VolumeChanged>::OnEnable();
    }
    bool RunMethod(const VolumeChanged&) override
    {
        Copy();
        return true;
    }

private:
    void Copy()
    {
        const GameManager* game = GameManager::Instance();
        auto* source = this->template Get<AudioSource>();
        if (game && source) source->volume = Multiplier * (game->*Volume)();
    }
};

class CopyBackgroundVolume : public CopyVolume<BackgroundVolumeChangedMessage, &GameManager::BackGroundAudioVolume>
{
    COMPONENT(CopyBackgroundVolume)
};

class CopyGlobalEffectVolume : public CopyVolume<EffectVolumeChangedMessage, &GameManager::EffectAudioVolume>
{
    COMPONENT(CopyGlobalEffectVolume)
};

// Plays or stops the game's music when it is switched on and off.
class StartStopBackgroundMusic : public Component
{
    COMPONENT(StartStopBackgroundMusic)

public:
    enum class ModeType { None, Play, Stop };
    ModeType Enable = ModeType::Play, Disable = ModeType::None;

private:
    void OnEnable() override { Apply(Enable); }
    void OnDisable() override { Apply(Disable); }
    static void Apply(ModeType mode);
};

}
