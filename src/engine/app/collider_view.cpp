#include "engine/app/collider_view.h"

#include "engine/render/billboards.h"
#include "engine/render/camera.h"
#include "engine/render/visibility.h"

namespace engine
{

SCENE_FIELDS(ColliderView, reach, namesOfSolid)

namespace
{

constexpr Color ZoneColor{1, 0.85f, 0.1f, 1}, SolidColor{0.2f, 0.6f, 1, 0.8f};
// Metres for each metre from the camera.
constexpr float ZoneLine = 0.004f, SolidLine = 0.002f, LetterSize = 0.025f;

using Segments = std::vector<std::pair<Vector3, Vector3>>;

// Each corner with its neighbour along each axis.
Segments Box(Vector3 center, Vector3 half)
{
    Segments edges;
    for (int corner = 0; corner < 8; ++corner)
        for (int axis = 0; axis < 3; ++axis)
        {
            if (corner & 1 << axis) continue;
            const Vector3 from = center + half * Vector3(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
            Vector3 to = from;
            to[axis] += 2 * half[axis];
            edges.emplace_back(from, to);
        }
    return edges;
}

// A sphere, or a capsule whose halves lie `apart` above and below the centre.
Segments Round(Vector3 center, float radius, float apart)
{
    constexpr int Sides = 24;
    Segments edges;
    for (int i = 0; i < Sides; ++i)
    {
        auto at = [&](int side, Vector3 x, Vector3 y) {
            const float angle = glm::radians(360.0f * side / Sides);
            const Vector3 end = radius * (std::cos(angle) * x + std::sin(angle) * y);
            return center + end + Up * (end.y > 0 ? apart : -apart);
        };
        edges.emplace_back(at(i, Right, Up), at(i + 1, Right, Up));
        edges.emplace_back(at(i, Forward, Up), at(i + 1, Forward, Up));
        edges.emplace_back(at(i, Right, Forward), at(i + 1, Right, Forward));
    }
    return edges;
}

Segments OutlineOf(Collider& collider)
{
    Segments edges;
    if (auto* box = CastTo<BoxCollider>(&collider))
        edges = Box(box->center, Vector3(box->size) / 2.0f);
    else if (auto* sphere = CastTo<SphereCollider>(&collider))
        edges = Round(sphere->center, sphere->radius, 0);
    else if (auto* capsule = CastTo<CapsuleCollider>(&collider))
        edges = Round(capsule->center, capsule->radius, std::max(capsule->height / 2 - capsule->radius, 0.0f));
    else
    {
        const Bounds bounds = collider.WorldBounds();
        return Box(bounds.center, bounds.extents);
    }
    for (auto& [from, to] : edges) from = collider.Owner().ToWorld(from), to = collider.Owner().ToWorld(to);
    return edges;
}

}

void ColliderView::Open(Scene&)
{
    if (!FindComponent<ColliderView>()) CreateObject("ColliderView").Add<ColliderView>();
}

void ColliderView::OnLateFrame()
{
    lines.clear();
    shown = 0;
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const Vector3 eye = camera->Owner().Position();
    for (Collider* collider : FindComponents<Collider>())
    {
        if (!collider->IsRunning()) continue;
        const Bounds bounds = collider->WorldBounds();
        const float distance = glm::distance(eye, glm::clamp(eye, bounds.Min(), bounds.Max()));
        if (distance > reach) continue;
        for (const auto& [from, to] : OutlineOf(*collider)) lines.push_back({from, to, collider->isTrigger});
        if (collider->isTrigger || distance < namesOfSolid) Name(*collider, glm::distance(eye, bounds.center));
    }
    for (size_t i = shown; i < names.size(); ++i) names[i]->SetText("");
}

void ColliderView::Name(const Collider& collider, float distance)
{
    if (shown == names.size()) names.push_back(&CreateObject("Name", &Owner()).Add<WorldText>());
    WorldText& name = *names[shown++];
    const Bounds bounds = collider.WorldBounds();
    name.text = collider.Owner().name;
    name.size = LetterSize * distance;
    name.Owner().SetPosition(bounds.center + Up * (bounds.extents.y + name.size));
    name.color = collider.isTrigger ? ZoneColor : SolidColor;
    name.facesCamera = true;
}

std::optional<Bounds> ColliderView::Extent() const
{
    if (lines.empty()) return std::nullopt;
    return Bounds{Owner().Position(), Vector3(10000)}; // always in view
}

void ColliderView::Draw(Billboards& billboards, const CameraView& view) const
{
    for (const Line& line : lines)
    {
        const Vector3 facing = view.position - (line.from + line.to) / 2.0f;
        const float width = (line.isZone ? ZoneLine : SolidLine) * glm::length(facing);
        const Color color = line.isZone ? ZoneColor : SolidColor;
        const RibbonPoint ends[] = {{line.from, facing, width, 0, color}, {line.to, facing, width, 1, color}};
        DrawRibbon(billboards, view.position, ends);
    }
}

}
