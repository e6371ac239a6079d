// What the game manager tells the game.
#pragma once

#include "engine/app/screen.h"
#include "engine/core/math.h"
#include "framework/messaging/message.h"

namespace framework
{

// The whole game was unlocked or locked.
struct GameUnlockedMessage : BaseMessage
{
    explicit GameUnlockedMessage(bool isUnlocked) : IsUnlocked(isUnlocked) {}
    bool IsUnlocked;
    std::string Text() const override { return Tell("Is Unlocked {0}", IsUnlocked); }
};

struct BackgroundVolumeChangedMessage : ChangedMessage<float>
{
    using ChangedMessage::ChangedMessage;
    std::string Text() const override { return Tell("BackgroundVolumeChangedMessage Old: {0}, New: {1}", Old, New); }
};
struct EffectVolumeChangedMessage : ChangedMessage<float>
{
    using ChangedMessage::ChangedMessage;
    std::string Text() const override { return Tell("EffectVolumeChangedMessage Old: {0}, New: {1}", Old, New); }
};

struct ResolutionChangedMessage : ChangedMessage<Vector2>
{
    using ChangedMessage::ChangedMessage;
    std::string Text() const override { return Tell("ResolutionChangedMessage Old: {0}, New: {1}", Old, New); }
};
struct DeviceOrientationChangedMessage : ChangedMessage<screen::Orientation>
{
    using ChangedMessage::ChangedMessage;
    std::string Text() const override { return Tell("DeviceOrientationChangedMessage Old: {0}, New: {1}", Old, New); }
};

}
