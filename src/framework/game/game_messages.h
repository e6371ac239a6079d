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
};

struct BackgroundVolumeChangedMessage : ChangedMessage<float>
{
    using ChangedMessage::ChangedMessage;
};
struct EffectVolumeChangedMessage : ChangedMessage<float>
{
    using ChangedMessage::ChangedMessage;
};

struct ResolutionChangedMessage : ChangedMessage<Vector2>
{
    using ChangedMessage::ChangedMessage;
};
struct DeviceOrientationChangedMessage : ChangedMessage<screen::Orientation>
{
    using ChangedMessage::ChangedMessage;
};

}
