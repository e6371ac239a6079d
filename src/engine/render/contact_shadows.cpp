#include "engine/render/contact_shadows.h"

#include "engine/render/billboards.h"
#include "engine/render/effect.h"
#include "engine/render/model_shape.h"
#include "engine/render/visibility.h"

namespace engine
{

void DrawContactShadows(Billboards& billboards, const CameraView& view, std::span<const CullingEntry* const> standing)
{
    constexpr float Farthest = 70, Widest = 1.5f, Edge = 0.3f; // metres
    constexpr float First = 1e6f;                              // everything else that is transparent lies on top
    billboards.Begin(First, {.texture = &SoftDot(), .lift = 0.05f});
    for (const CullingEntry* entry : standing)
    {
        const Bounds& foot = *entry->shape->foot;
        const float fade = Clamp01(2 - 2 * glm::distance(entry->bounds.center, view.position) / Farthest);
        if (fade <= 0 || std::max(foot.extents.x, foot.extents.z) > Widest) continue;
        const uint32_t color = PackColor({0, 0, 0, 0.6f * fade});
        auto corner = [&](float x, float z) -> BillboardVertex {
            const Vector4 at(foot.center.x + x * (foot.extents.x + Edge), 0.02f,
                             foot.center.z + z * (foot.extents.z + Edge), 1);
            return {{glm::dot(entry->place[0], at), glm::dot(entry->place[1], at), glm::dot(entry->place[2], at)},
                    {x / 2 + 0.5f, z / 2 + 0.5f},
                    color};
        };
        billboards.AddQuad(corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1));
    }
}

}
