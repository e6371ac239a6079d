#include "engine/render/contact_shadows.h"

#include "engine/render/billboards.h"
#include "engine/render/model_shape.h"
#include "engine/render/visibility.h"

namespace engine
{

void DrawContactShadows(Billboards& billboards, const CameraView& view, std::span<const CullingEntry* const> standing)
{
    constexpr float Widest = 1.5f, Edge = 0.35f; // metres
    constexpr float First = 1e6f;                // all else that is transparent lies on top
    billboards.Begin(First, {.lift = 0.05f});
    for (const CullingEntry* entry : standing)
    {
        const Bounds& foot = *entry->shape->foot;
        const Vector3 at(entry->place[0].w, entry->place[1].w, entry->place[2].w);
        const float fade = Clamp01(2 - 2 * glm::distance(at, view.position) / FarthestContactShadow);
        if (fade <= 0 || std::max(foot.extents.x, foot.extents.z) > Widest) continue;
        // Dark below it, and fainter from there outwards.
        auto corner = [&](int number, float edge) -> BillboardVertex {
            const float x = number == 1 || number == 2 ? 1 : -1, z = number >= 2 ? 1 : -1;
            const Vector4 at(foot.center.x + x * (foot.extents.x + edge), 0.02f,
                             foot.center.z + z * (foot.extents.z + edge), 1);
            return {{glm::dot(entry->place[0], at), glm::dot(entry->place[1], at), glm::dot(entry->place[2], at)},
                    {},
                    PackColor({0, 0, 0, edge > 0 ? 0 : 0.5f * fade})};
        };
        billboards.AddQuad(corner(0, 0), corner(1, 0), corner(2, 0), corner(3, 0));
        for (int i = 0; i < 4; ++i)
            billboards.AddQuad(corner(i, 0), corner((i + 1) % 4, 0), corner((i + 1) % 4, Edge), corner(i, Edge));
    }
}

}
