#include "vehicle/cameras/clear_sight.h"

#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/culling_list.h"
#include "engine/render/model_shape.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/cameras/cinematic_camera.h"
#include "vehicle/cameras/lookout_camera.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/characters/person.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(ClearSight, DistanceToPlayer, sightArea, _layermask, largest, XrayActivateDelay, settings)
SCENE_OPERATIONS(ClearSight, XrayOn)

namespace
{
// Not a hint on the road, or light.
bool IsSolid(const Object& object) { return object.GetInParents<Collider>() || object.GetInChildren<Collider>(); }

bool Meets(const Bounds& a, const Bounds& b)
{
    return glm::all(glm::lessThan(glm::abs(a.center - b.center), a.extents + b.extents));
}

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

// A post, a sign or somebody on foot: the car can hit it, but it hides little, and almost unseen it would be a trap.
bool IsSlender(const MeshRenderer& renderer)
{
    constexpr float Thin = 0.35f, Arm = 1.2f; // metres, half of it; of a street lamp
    const Vector3 half = renderer.Shape()->bounds.extents * renderer.Owner().Scale();
    return std::min(half.x, half.z) < Thin && std::max(half.x, half.z) < Arm;
}

// Whether a surface of its model lies between the two points.
bool Hides(const MeshRenderer& renderer, Vector3 from, Vector3 to)
{
    const Matrix4 back = glm::inverse(renderer.Owner().WorldMatrix());
    const Vector3 start(back * Vector4(from, 1)), way = Vector3(back * Vector4(to, 1)) - start;
    const ModelShape& shape = *renderer.Shape();
    for (size_t i = 0; i + 2 < shape.indices.size(); i += 3)
    {
        const Vector3& corner = shape.vertices[shape.indices[i]].position;
        const Vector3 a = shape.vertices[shape.indices[i + 1]].position - corner;
        const Vector3 b = shape.vertices[shape.indices[i + 2]].position - corner, gap = start - corner;
        const Vector3 across = glm::cross(way, b), over = glm::cross(gap, a);
        const float volume = glm::dot(a, across), u = glm::dot(gap, across) / volume, v = glm::dot(way, over) / volume;
        const float share = glm::dot(b, over) / volume;
        if (u >= 0 && v >= 0 && u + v <= 1 && share > 0 && share < 1) return true; // never beside a volume of 0
    }
    return false;
}

// Not the ground, which has a form of its own, nor a whole quarter.
bool IsHouse(const MeshRenderer& renderer)
{
    constexpr float Quarter = 40; // metres from the middle to a corner
    return renderer.Owner().Get<BoxCollider>() && glm::length(renderer.WorldBounds().extents) < Quarter;
}

// A house that is no wall before the camera, but reaches over the car: with a balcony or an awning.
bool Covers(const MeshRenderer& house, Vector3 eye, const Object& car)
{
    constexpr float Wide = 0.7f, Long = 1.6f, Roof = 1.2f; // metres from the middle of the car
    if (!Touches(house, eye, car.Position() + Up, Wide)) return false;
    int hidden = 0;
    for (const float side : {-Wide, Wide})
        for (const float along : {-Long, Long})
            hidden += Hides(house, eye, car.Position() + car.Rotation() * Vector3(side, Roof, along));
    return hidden > 1;
}

// Of those whom the car lets go first at the line where it waits, and who will be there soon.
std::vector<Vector3> WaysOfOthers(const VehicleControl& car)
{
    constexpr float Soon = 3.5f, Step = 6, Height = 1; // seconds; metres
    std::vector<Vector3> places;
    const city::Lane* own = LookoutCamera::LaneAtLine(car);
    if (!own) return places;
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    for (const int way : own->next)
        for (const int other : roads.lanes[way].yieldsTo)
        {
            const city::Lane& lane = roads.lanes[other];
            const float middle = lane.line.Length() / 2;
            for (float behind = 0; behind < Soon * lane.speedLimit / 3.6f; behind += Step)
                places.push_back(roads.PositionOf(roads.Ahead({other, middle}, -behind)) + Up * Height);
        }
    return places;
}

// Houses, trees and posts. Never a bus or a truck that comes, nor anybody on foot.
std::set<MeshRenderer*> BeforeOthers(const VehicleControl& car, Vector3 eye, LayerMask layers)
{
    constexpr float Truck = 4.5f; // metres that the highest of them have
    std::set<MeshRenderer*> things;
    const std::vector<Vector3> places = WaysOfOthers(car);
    Bounds around{eye, {}};
    for (const Vector3& place : places)
    {
        const Vector3 sight = place - eye, low = glm::min(around.Min(), place), high = glm::max(around.Max(), place);
        around = {(low + high) / 2.0f, (high - low) / 2.0f};
        for (const physics::Hit& hit : physics::RaycastAll({eye, Normalized(sight)}, glm::length(sight), layers))
            if (auto* house = hit.collider->Owner().Get<MeshRenderer>();
                house && IsHouse(*house) && house->WorldBounds().extents.y * 2 > Truck)
                things.insert(house);
    }
    if (places.empty()) return things;

    const LayerMask trees = LayerMask::Of({"Trees"});
    CullingList::Find(
        {}, [&](const Bounds& box, float) { return Meets(box, around); },
        [&](const CullingBox& box, const CullingEntry& entry) {
            if (!layers.Has(box.layer) || entry.copies) return;
            MeshRenderer& thing = *entry.renderer;
            const Object& object = thing.Owner();
            if (!trees.Has(box.layer) && (!IsSlender(thing) || object.HasTag("ai") || !IsSolid(object) ||
                                          object.GetInParents<Person>() || object.IsChildOf(car.Owner())))
                return;
            if (std::ranges::any_of(places, [&](Vector3 place) {
                    return Meets(box.bounds, {(eye + place) / 2.0f, glm::abs(place - eye) / 2.0f}) &&
                           Touches(thing, eye, place, 0);
                }))
                things.insert(&thing);
        });
    return things;
}
}

void ClearSight::OnFrame()
{
    const auto level = LevelController::Instance();
    const auto views = MyCarCamera::Instance();
    const auto car = Cars::Instance();
    if (!level || !level->myCar || !views || !car) return;
    if (!car->isClearSightRequired) return SetEnabled(false);

    const CarViews view = views->CurrentCarView();
    if (view == CarViews::INTERIOR || view == CarViews::BONET)
        isXRayOn = isNormalCamMode = false;
    else if (!std::exchange(isNormalCamMode, true))
        CallLater("XrayOn", XrayActivateDelay);
    if (!isXRayOn) return;

    constexpr float Pause = 0.2f; // seconds: nothing moves there but the view
    if (time::Now() >= nextLook)
    {
        nextLook = time::Now() + Pause;
        const auto found = BeforeOthers(*level->myCar, Owner().Position(), _layermask);
        beforeOthers.assign(found.begin(), found.end());
    }
    std::vector<MeshRenderer*> inTheWay = BeforeCar(level->myCar->Owner());
    for (const auto& each : beforeOthers)
        if (each) inTheWay.push_back(&*each);
    Fade(inTheWay);
}

std::vector<MeshRenderer*> ClearSight::BeforeCar(const Object& player) const
{
    constexpr float PassingCar = 0.5f; // metres: an overtaking car stays visible, unless it hides the player's
    constexpr float Tail = 2.5f;       // metres behind the middle of the player's car
    const Vector3 eye = Owner().Position(), way = player.Position() + Up - eye;
    const float away = glm::length(way) - Tail; // more where the view has stepped back
    const Vector3 sight = away > 0 ? Normalized(way) * away : Owner().Forward() * DistanceToPlayer;
    const Vector3 end = eye + sight;
    const Bounds line{(eye + end) / 2.0f, glm::abs(end - eye) / 2.0f + sightArea};
    std::vector<MeshRenderer*> things;
    CullingList::Find(
        {}, [&](const Bounds& box, float) { return Meets(box, line); },
        [&](const CullingBox& box, const CullingEntry& entry) {
            MeshRenderer& renderer = *entry.renderer;
            const Object& object = renderer.Owner();
            if (!_layermask.Has(box.layer) || entry.copies || object.IsChildOf(player)) return;
            const float near = object.HasTag("ai") ? std::min(sightArea, PassingCar) : sightArea;
            if (SizeOf(renderer) < largest ? IsSolid(object) && IsInTheWay(renderer, eye, end, near)
                                           : IsHouse(renderer) && Covers(renderer, eye, player))
                things.push_back(&renderer);
        });
    constexpr float Head = 0.4f; // metres: the camera may stand in a house
    for (Collider* wall : physics::OverlapSphere(eye, Head, _layermask))
        if (auto* house = wall->Owner().Get<MeshRenderer>(); house && IsHouse(*house)) things.push_back(house);
    return things;
}

// What the car drives away from, and so can't hit any more.
static bool IsPassed(const Object& thing, const VehicleControl& car)
{
    constexpr float Slow = 5; // as the speedometer shows it: it may turn back
    return !car.Backward && car.speed > Slow &&
           car.Owner().ToLocal(thing.Position()).z < BodyBounds(car.Get<Cars>()).Min().z;
}

void ClearSight::Fade(const std::vector<MeshRenderer*>& things)
{
    constexpr float Slender = 0.5f, House = 0.1f; // the opacity that is left to them: the car can hit both
    constexpr float Jump = 3; // metres in a frame: another view, in which nothing may hide the car even for a moment
    const Vector3 eye = Owner().Position();
    const auto film = CarCameraSystem_Cenimatic::Instance();
    const bool isFilmed = film && film->IsPlaying(); // then it hits nothing
    const VehicleControl& car = *LevelController::Instance()->myCar;
    FadeSettings fade = settings;
    if (glm::distance(std::exchange(lastEye, eye), eye) > Jump) fade.FadeOutTimeout = 0;
    for (const MeshRenderer* each : things)
    {
        FadeSettings own = fade;
        const bool isSlender = IsSlender(*each), isHarmless = isFilmed || (isSlender && IsPassed(each->Owner(), car));
        const float least = isSlender ? Slender : SizeOf(*each) < largest ? 0 : House;
        own.TargetTransparency = isHarmless ? 0 : std::max(own.TargetTransparency, least);
        // With what it carries, as the lens of a traffic light; and nobody loses only the head.
        const Person* person = each->Owner().GetInParents<Person>();
        const Object& whole = person ? person->Owner() : each->Owner();
        for (MeshRenderer* part : whole.GetAllInChildren<MeshRenderer>()) requestFade(*part, own);
    }
}
