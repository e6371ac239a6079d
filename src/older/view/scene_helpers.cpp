#include "older/view/scene_helpers.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/render/mesh_renderer.h"

SCENE_FIELDS(StaticBatchingObjects)
SCENE_FIELDS(ShaderLodLevel)
SCENE_FIELDS(AssetGPULoader)
SCENE_FIELDS(StartStopParticles)
SCENE_FIELDS(AutoDestruct)
SCENE_FIELDS(AutoConnectJoint)
SCENE_FIELDS(AnimatedTextures, uvAnimationSpeedX, uvAnimationSpeedY)
SCENE_NEEDS_BESIDE(AnimatedTextures, MeshRenderer)

void AnimatedTextures::OnFrame()
{
    const Vector2 turns = Vector2(uvAnimationSpeedX, uvAnimationSpeedY) * static_cast<float>(time::Now());
    Get<MeshRenderer>()->OwnMaterial().textureOffset =
        turns - glm::floor(turns); // large numbers would lose the fractions
}
