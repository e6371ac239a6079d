#include "framework/display/scroll_material_component.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/render/mesh_renderer.h"

namespace framework
{

SCENE_FIELDS(ScrollMaterialComponent, MaterialIndex, AnimationRate, TextureName)

void ScrollMaterialComponent::OnLateFrame()
{
    offset += AnimationRate * time::Delta();
    auto* renderer = Get<MeshRenderer>();
    if (TextureName == "_MainTex" && renderer && renderer->IsEnabled() && MaterialIndex < renderer->MaterialCount())
        renderer->OwnMaterial(MaterialIndex).textureOffset = glm::fract(offset); // whole pictures look the same
}

}
