// Sound sources of a scene that keep to the player's volumes, and the music that a scene wants.
#pragma once

#include "framework/game/game_messages.h"
#include "framework/messaging/run_on_message.h"

namespace framework
{

// Its object's sound source is as loud as the music, times a factor.
class CopyBackgroundVolume : public RunOnMessage<BackgroundVolumeChangedMessage>
{
    COMPONENT(CopyBackgroundVolume)

public:
    float Multiplier = 1;

private:
    void OnEnable() override;
    bool RunMethod(const BackgroundVolumeChangedMessage& message) override;
};

// The same for the volume of effects.
class CopyGlobalEffectVolume : public RunOnMessage<EffectVolumeChangedMessage>
{
    COMPONENT(CopyGlobalEffectVolume)

public:
    float Multiplier = 1;

private:
    void OnEnable() override;
    bool RunMethod(const EffectVolumeChangedMessage& message) override;
};

// Plays or stops the game's music when it is switched on and off.
class StartStopBackgroundMusic : public engine::Component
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
