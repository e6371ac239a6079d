// Small things that scenes put on their objects.
#pragma once

#include "engine/core/component.h"

#include <typeindex>

// Moves the picture of a surface at a steady pace, such as a river's.
class AnimatedTextures : public Component
{
    COMPONENT(AnimatedTextures)

public:
    float uvAnimationSpeedX = 1, uvAnimationSpeedY = 1; // pictures a second

private:
    void OnFrame() override;
};

// For an editor: a field holds several members of this enumeration at once.
struct BitMaskAttribute
{
    std::type_index propType;
};

// Names that templates may carry. What they ask for happens by itself: the engine draws what stands still together, loads
// textures with their scene and chooses how finely it draws.
class StaticBatchingObjects : public Component
{
    COMPONENT(StaticBatchingObjects)
};
class ShaderLodLevel : public Component
{
    COMPONENT(ShaderLodLevel)
};
class AssetGPULoader : public Component
{
    COMPONENT(AssetGPULoader)
};
class StartStopParticles : public Component
{
    COMPONENT(StartStopParticles)
};
class AutoDestruct : public Component
{
    COMPONENT(AutoDestruct)
};
class AutoConnectJoint : public Component
{
    COMPONENT(AutoConnectJoint)
};
