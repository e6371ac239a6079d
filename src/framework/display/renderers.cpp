#include "framework/display/renderers.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/render/frustum.h"
#include "engine/render/mesh_renderer.h"
#include "engine/ui/sprite_renderer.h"

namespace framework
{

SCENE_FIELDS(SetSortingLayer, SortingLayerName, SortingOrder)

void SetSortingLayer::OnStart()
{
    constexpr std::string_view Layers[] = {"Background", "Default", "Foreground"}; // from behind
    constexpr int Room = 1000, Middle = 1;                                         // orders in each
    const auto layer = std::ranges::find(Layers, SortingLayerName);
    if (layer == std::end(Layers))
        return log::Warning("{}: there is no sorting layer \"{}\"", Owner().Path(), SortingLayerName);
    const int order = (static_cast<int>(layer - std::begin(Layers)) - Middle) * Room + SortingOrder;
    if (auto* renderer = Get<MeshRenderer>()) renderer->order = order;
    if (auto* renderer = Get<SpriteRenderer>()) renderer->order = order;
}

bool RendererExtensions::IsVisibleFrom(const Bounds& bounds, const Camera& camera)
{
    return Frustum(camera.ProjectionMatrix() * camera.ViewMatrix()).Meets(bounds);
}

}
