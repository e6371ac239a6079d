#include "vehicle/cameras/clear_sight.h"

#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/culling_list.h"
#include "engine/render/model_shape.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/characters/person.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(ClearSight, DistanceToPlayer, sightArea, _layermask, largest, XrayActivateDelay, settings)
SCENE_OPERATIONS(ClearSight, XrayOn)

namespace
{
// Not a hint on the road, or light.
bool IsSolid(const Object& object) { return object.GetInParents<Collider>() || object.GetInChildren<Collider>(); }

// Half its diagonal, however it is turned.
float SizeOf(const MeshRenderer& renderer)
{
    return glm::length(renderer.Shape()->bounds.extents * renderer.Owner().Scale());
}

// Whether the line comes that near to the box around its model, in which a tree's crown counts as well as its trunk.
bool Touches(const MeshRenderer& renderer, Vector3 from, Vector3 to, float distance)
{
    const Matrix4& world = renderer.Owner().WorldMatrix();
    const Matrix4 back = glm::inverse(world);
    const Vector3 start(back * Vector4(from, 1)), way = Vector3(back * Vector4(to, 1)) - start;
    const Bounds& box = renderer.Shape()->bounds;
    float enters = 0, leaves = 1;
    for (int axis = 0; axis < 3; ++axis)
    {
        const float reach = box.extents[axis] + distance / glm::length(Vector3(world[axis]));
        const float middle = box.center[axis] - start[axis];
        if (std::abs(way[axis]) < 1e-5f)
        {
            if (std::abs(middle) > reach) return false;
            continue;
        }
        const float a = (middle - reach) / way[axis], b = (middle + reach) / way[axis];
        enters = std::max(enters, std::min(a, b));
        leaves = std::min(leaves, std::max(a, b));
    }
    return enters <= leaves;
}

// Whether it hides the end of the line, or much of the picture around it. Cars and hedges are lower than the camera looks:
// they only count in the line itself, for they matter when parking. So does what hangs above the camera, and what stands
// beside or behind the end: the player must see what the car is about to hit.
bool IsInTheWay(const MeshRenderer& renderer, Vector3 from, Vector3 to, float distance)
{
    constexpr float Low = 1, Near = 0.5f; // metres: below the camera; to the line
    if (Touches(renderer, from, to, std::min(distance, Near))) return true;
    const Bounds around = renderer.WorldBounds();
    const float length = glm::distance(from, to);
    return around.Max().y >= from.y - Low && around.Min().y <= from.y && length > distance &&
           Touches(renderer, from, Lerp(from, to, 1 - distance / length), distance);
}
}

void ClearSight::OnFrame()
{
    constexpr float PassingCar = 0.5f; // metres: an overtaking car stays visible, unless it hides the player's
    const auto level = LevelController::Instance();
    const auto views = MyCarCamera::Instance();
    const auto car = Cars::Instance();
    if (!level || !level->myCar || !views || !car) return;
    if (!car->isClearSightRequired) SetEnabled(false);

    const CarViews view = views->CurrentCarView();
    if (view == CarViews::INTERIOR || view == CarViews::BONET)
        isXRayOn = isNormalCamMode = false;
    else if (!std::exchange(isNormalCamMode, true))
        CallLater("XrayOn", XrayActivateDelay);
    if (!isXRayOn) return;

    constexpr float Tail = 2.5f; // metres behind the middle of the player's car
    const Vector3 eye = Owner().Position(), way = level->myCar->Owner().Position() + Up - eye;
    const float away = glm::length(way) - Tail; // more where the view has stepped back
    const Vector3 sight = away > 0 ? Normalized(way) * away : Owner().Forward() * DistanceToPlayer;
    const Vector3 end = eye + sight;
    const Bounds line{(eye + end) / 2.0f, glm::abs(end - eye) / 2.0f + sightArea};
    std::vector<MeshRenderer*> inTheWay;
    CullingList::Find(
        {},
        [&](const Bounds& box, float) {
            return glm::all(glm::lessThan(glm::abs(box.center - line.center), box.extents + line.extents));
        },
        [&](const CullingBox& box, const CullingEntry& entry) {
            MeshRenderer& renderer = *entry.renderer;
            const float near = renderer.Owner().HasTag("ai") ? std::min(sightArea, PassingCar) : sightArea;
            if (_layermask.Has(box.layer) && SizeOf(renderer) < largest && !entry.copies && IsSolid(renderer.Owner()) &&
                !renderer.Owner().IsChildOf(level->myCar->Owner()) && IsInTheWay(renderer, eye, end, near))
                inTheWay.push_back(&renderer);
        });
    // Houses only while the camera stands in one.
    constexpr float Head = 0.4f, Quarter = 40; // metres; what is larger is no house
    for (Collider* wall : physics::OverlapSphere(eye, Head, _layermask))
        if (auto* house = wall->Owner().Get<MeshRenderer>();
            house && CastTo<BoxCollider>(wall) && glm::length(house->WorldBounds().extents) < Quarter)
            inTheWay.push_back(house);
    constexpr float Jump = 3; // metres in a frame: another view, in which nothing may hide the car even for a moment
    FadeSettings fade = settings;
    if (glm::distance(std::exchange(lastEye, eye), eye) > Jump) fade.FadeOutTimeout = 0;
    for (MeshRenderer* each : inTheWay)
    {
        // With what it carries, as the lens of a traffic light; and nobody loses only the head.
        Person* person = each->Owner().GetInParents<Person>();
        Object& whole = person ? person->Owner() : each->Owner();
        for (MeshRenderer* part : whole.GetAllInChildren<MeshRenderer>()) requestFade(*part, fade);
    }
}
