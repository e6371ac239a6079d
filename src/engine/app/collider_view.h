// Draws colliders where they stand, with the names of their objects: zones yellow, solid ones blue.
//     ./play --show triggers
#pragma once

#include "engine/physics/collider.h"
#include "engine/render/effect.h"
#include "engine/ui/world_text.h"

namespace engine
{

class Scene;

class ColliderView : public Effect
{
    COMPONENT(ColliderView)

public:
    static void Open(Scene&); // unless one is open

    float reach = 60;        // metres from the camera
    float namesOfSolid = 12; // metres within which solid ones show their names too

    std::optional<Bounds> Extent() const override;
    void Draw(Billboards& billboards, const CameraView& view) const override;

private:
    void OnLateFrame() override;
    void Name(const Collider& collider, float distance);

    struct Line
    {
        Vector3 from, to;
        bool isZone;
    };
    std::vector<Line> lines;
    std::vector<WorldText*> names; // on children of its own
    size_t shown = 0;
};

}
