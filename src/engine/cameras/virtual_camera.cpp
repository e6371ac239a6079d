#include "engine/cameras/virtual_camera.h"

#include "engine/physics/physics.h"
#include "engine/render/running.h"

namespace engine
{

SCENE_FIELDS(VirtualCamera, priority, follow, lookAt, offset, frame, heading, damping, turnDamping, foresight,
             lookOffset, comesNearer, fieldOfView, nearDistance, farDistance, isMounted, blendTime, overhang, rise)

namespace
{

constexpr float Jump = 10;     // metres in a frame: no car is that fast
constexpr float OnSpot = 0.1f; // metres from the target at which a direction to it means nothing

constexpr float Nearest = 0.1f;   // share of the arm
constexpr float Clearance = 0.4f; // metres to what it comes in front of, and half the width of a post
constexpr float LensSize = 0.45f; // metres around it in which nothing may be: as far as its picture is cut off
constexpr float ComingNearer = 0.2f, Ducking = 0.6f, GoingBack = 2; // seconds
constexpr float SteppingAside = 0.6f;
constexpr float Slanting = 0.3f; // part of the way that leads straight to a wall, from which on it counts as one ahead

constexpr float BendTime = 1.2f, SlopeTime = 1.5f; // seconds to catch up with them: a car also nods and sways

constexpr float MostForesight = 12; // degrees

constexpr float Decay = 4.6f; // leaves a hundredth

// How much of a gap closes within delta, when all but a hundredth of it does in `seconds`.
float Closed(float seconds, float delta) { return seconds > 0 ? 1 - std::exp(-Decay * delta / seconds) : 1; }

// The gap to something that has moved on evenly by `step` within delta: the same after one long frame as after two short
// ones, so that a car stands still in the picture however unevenly the frames come.
float Gap(float gap, float step, float seconds, float delta)
{
    if (seconds <= 0) return 0;
    const float closed = Closed(seconds, delta);
    return gap * (1 - closed) + step * (delta > 0 ? closed * seconds / (Decay * delta) : 1);
}

bool IsCeiling(const physics::Hit& hit) { return hit.normal.y < -0.5f; }

// A car that comes up from behind would push the camera, and then let it go.
bool IsWall(const Collider& one)
{
    constexpr float Vehicle = 6; // metres from its middle to a corner
    return !one.Body() && glm::length(one.WorldBounds().extents) > Vehicle;
}

}

CameraPose CameraPose::Between(const CameraPose& from, const CameraPose& to, float share)
{
    CameraPose view;
    view.fieldOfView = Lerp(from.fieldOfView, to.fieldOfView, share);
    view.nearDistance = std::min(from.nearDistance, to.nearDistance);
    view.farDistance = std::max(from.farDistance, to.farDistance);
    if (!from.target || !to.target)
    {
        view.position = Lerp(from.position, to.position, share);
        view.rotation = glm::slerp(from.rotation, to.rotation, Clamp01(share));
        return view;
    }
    const Vector3 a = from.position - *from.target, b = to.position - *to.target;
    const float angle = LerpAngle(glm::degrees(std::atan2(a.x, a.z)), glm::degrees(std::atan2(b.x, b.z)), share);
    const float distance = Lerp(std::hypot(a.x, a.z), std::hypot(b.x, b.z), share);
    view.target = Lerp(*from.target, *to.target, share);
    view.position = *view.target + AngleAxis(angle, Up) * Vector3(0, Lerp(a.y, b.y, share), distance);
    view.rotation = LookRotation(*view.target - view.position);
    return view;
}

void VirtualCamera::OnEnable()
{
    settled = false;
    Running<VirtualCamera>::Add(*this);
}

void VirtualCamera::OnDisable() { Running<VirtualCamera>::Remove(*this); }

Vector3 VirtualCamera::Arm() const { return AngleAxis(heading, Up) * offset; }

Quaternion VirtualCamera::FrameOf(const Object& object) const
{
    if (frame == Frame::World) return {1, 0, 0, 0};
    if (frame == Frame::Object) return object.Rotation();
    return AngleAxis(object.Angles().y, Up);
}

std::optional<physics::Hit> VirtualCamera::WallAhead(Ray ray, float length) const
{
    for (const physics::Hit& hit : physics::RaycastAll(ray, length))
        if (IsWall(*hit.collider) && !hit.collider->Owner().IsChildOf(*follow)) return hit;
    return {};
}

// From above, the roof of a low house would hide the ground behind the object. How much of the way there is before it.
float VirtualCamera::BeforeLowHouse(Vector3 way) const
{
    constexpr float Low = 2.5f; // metres: higher than fences
    const float level = glm::length(Vector2(way.x, way.z));
    if (level < OnSpot || way.y + 1 < Low + LensSize) return 1; // it looks over none, as in a car park
    const auto house = WallAhead({follow->Position() + Up * Low, Vector3(way.x, 0, way.z) / level}, level);
    return house ? Clamp((house->distance - overhang / 2) / level, Nearest, 1.0f) : 1;
}

// How much of the arm may be used, along the ground and upwards, so that nothing wide stands before its end.
Vector3 VirtualCamera::FreeReach(Vector3 arm) const
{
    const Vector3 from = follow->Position() + Up, way = point + arm - from;
    const float length = glm::length(way);
    if (length < OnSpot) return Vector3(1);
    if (rise > 0)
        if (const float before = BeforeLowHouse(way); before < 1) return {before, 1, before};
    const Vector3 side = Normalized(glm::cross(Up, way)) * Clearance;
    const Vector3 ahead = way / length;
    const float reachesTo = length + std::max(Clearance, overhang);
    const auto left = WallAhead({from - side, ahead}, reachesTo), right = WallAhead({from + side, ahead}, reachesTo);
    const auto before = [&](const physics::Hit& hit, float gap) {
        const float share = Clamp((hit.distance - gap) / length, Nearest, 1.0f);
        return Vector3(share, IsCeiling(hit) ? share : 1, share); // else at its height, to look over the object's roof
    };
    if (!left || !right)
    {
        // A pillar of a building can't turn see-through, as a post does.
        const auto pillar = overhang > 0 ? WallAhead({from, ahead}, length) : std::nullopt;
        return pillar ? before(*pillar, Clearance) : Vector3(1);
    }
    const physics::Hit& further = left->distance > right->distance ? *left : *right;
    const float straight = std::abs(glm::dot(ahead, further.normal));
    const bool isWall = !IsCeiling(further) && straight > Slanting;
    return before(further, isWall ? std::max(Clearance, overhang / 2 / straight) : Clearance);
}

// Metres above the object that a ceiling leaves to it at the end of the arm: in a tunnel it stays as far behind. Down a hill, the road
// behind may lie higher than the object, and is no ceiling.
float VirtualCamera::MostHeight(Vector3 arm) const
{
    constexpr float Above = 2; // metres over the road, which may be a ramp: there the search begins
    const Vector3 level = arm * Vector3(1, 0, 1), ahead = view * Forward, above = point + Up * Above;
    const Vector3 begin = above + level + Up * (glm::dot(level, ahead) * ahead.y);
    const float from = begin.y - point.y, way = glm::distance(above, begin);
    if (way > OnSpot && WallAhead({above, (begin - above) / way}, way)) return arm.y; // in a wall, or behind it
    if (!WallAhead({begin, -Up}, 2 * Above)) return arm.y;                            // within the hill
    const auto ceiling = WallAhead({begin, Up}, arm.y - from + LensSize);
    return ceiling && IsCeiling(*ceiling) ? from + ceiling->distance - LensSize * 1.3f : arm.y;
}

// Metres to the right by which it avoids what stands out of the walls beside it; between two, it keeps to the middle.
float VirtualCamera::WayAside(Vector3 place, Vector3 right) const
{
    const auto room = [&](Vector3 way) {
        const auto wall = WallAhead({place, way}, overhang);
        return wall ? wall->distance : overhang;
    };
    const float onRight = room(right), onLeft = room(-right), push = onRight - onLeft;
    return onRight < overhang && onLeft < overhang ? push / 2 : push;
}

// Right above the object it would see little more than a roof.
float VirtualCamera::WayUp(Vector3 place) const
{
    const float wanted = rise * (1 - reach.x);
    return wanted > 0 && !WallAhead({place, Up}, wanted + Clearance) ? wanted : 0;
}

bool VirtualCamera::IsInside(Vector3 place) const
{
    return std::ranges::any_of(physics::OverlapSphere(place, LensSize, {}, physics::Triggers::Ignored),
                               [&](const Collider* one) { return IsWall(*one) && !one->Owner().IsChildOf(*follow); });
}

// FreeReach, but with room above. Where the object drives in below a ceiling, the camera ducks at once, for the edge would hide the way
// ahead, and stays as far behind, also until the object has come out, and it has left the edge behind itself.
Vector3 VirtualCamera::ReachBelowCeilings(Vector3 arm) const
{
    constexpr Vector3 Behind(1.15f, 1, 1.15f);
    const float own = MostHeight({0, arm.y, 0});
    // In the open it stays above what it has risen above, such as the edge of a roof.
    const auto mostAt = [&](Vector3 end) {
        const float most = MostHeight(end);
        return own == arm.y && settled && reach.y * arm.y > most + 2 * LensSize ? arm.y : most;
    };
    Vector3 free = FreeReach(arm);
    if (const float most = std::min(own, mostAt(arm * Behind)); most < arm.y)
        if (const Vector3 low = FreeReach({arm.x, most, arm.z}); low.x >= free.x)
            free = low * Vector3(1, most / arm.y, 1);
    if (const float most = mostAt({arm.x * free.x, arm.y, arm.z * free.z}); most < arm.y * free.y)
        free.y = most / arm.y;
    return free;
}

// Right behind a car that turns in a car park there may be a wall, but where it came from there is room. So below ceilings the arm
// follows it round bends like a trailer, however slowly it drives. The view turns half as far aside, for the way ahead to stay in it.
// A car that backs out of its place takes the arm along: to catch up with it later, the picture would swing.
Vector3 VirtualCamera::TrailBelowCeilings(Vector3 arm, Vector3 step, float turned, float delta)
{
    constexpr float Way = 2.75f;   // lengths of the arm in which it catches up with a turn
    constexpr float Change = 0.7f; // seconds
    constexpr float Slow = 1;      // metres in a second: whoever parks looks along the car again, where there is room
    constexpr float Settling = 4;  // seconds for that
    const float heading = follow->Angles().y, length = glm::length(Vector2(arm.x, arm.z)), driven = glm::length(step);
    const bool backsUp = glm::dot(step, follow->Forward()) < -Slow * delta;
    trail = settled ? LerpAngle(trail, heading, Closed(Way * length, driven)) : heading;
    if (trailing > 0 && (backsUp || driven < Slow * delta))
        if (const Vector3 free = ReachBelowCeilings(arm); free.x == 1 && !IsInside(point + arm * free))
            trail = LerpAngle(trail + (backsUp ? turned : 0), heading, Closed(Settling, delta));
    const Vector3 ahead = view * Forward;
    const float aside = DeltaAngle(glm::degrees(std::atan2(ahead.x, ahead.z)), trail) * trailing;
    view = AngleAxis(aside / 2, Up) * view;
    arm = AngleAxis(aside, Up) * arm;
    const auto isBelow = [&](float share) { return MostHeight(arm * Vector3(share, 1, share)) < arm.y; };
    trailing = settled ? MoveToward(trailing, isBelow(0) || isBelow(1) || isBelow(-1), delta / Change) : 0;
    return arm;
}

void VirtualCamera::ComeNearer(Vector3 arm, float delta)
{
    constexpr float Step = 0.98f;
    Vector3 free = ReachBelowCeilings(arm);
    const Vector3 nearer(Step, free.y < 1 ? Step : 1, Step);
    while (free.x > Nearest && IsInside(point + arm * free)) free *= nearer; // a corner lies between the two rays
    const float pace = free.x < reach.x ? ComingNearer : free.y < reach.y ? Ducking : GoingBack;
    reach = settled ? Lerp(reach, free, Closed(pace, delta)) : free;
    while (reach.x > Nearest && IsInside(point + arm * reach)) reach *= nearer;
    if (overhang == 0) return;
    const Vector3 place = point + arm * reach, right = Normalized(glm::cross(Up, -arm));
    const float far = reach.x * reach.x; // close to the object, a step aside would lose it from the picture
    const Vector3 wanted = right * WayAside(place, right) * far + Up * WayUp(place);
    dodge = settled ? Lerp(dodge, wanted, Closed(SteppingAside, delta)) : wanted;
}

void VirtualCamera::TurnWithObject(float delta)
{
    const Vector3 angles = follow->Angles();
    const float turned = DeltaAngle(std::exchange(seenHeading, angles.y), angles.y);
    const float tilt = frame == Frame::Slope ? DeltaAngle(0, angles.x) : 0;
    if (settled)
    {
        turn = glm::slerp(turn, FrameOf(*follow), Closed(turnDamping, delta));
        if (delta > 0) bend = Lerp(bend, turned / delta, Closed(BendTime, delta));
        // Follows softly once more: a released wheel stops the turn at once, and the picture must not swing.
        ahead = Lerp(ahead, Clamp(bend * foresight, -MostForesight, MostForesight), Closed(BendTime, delta));
        slope = Lerp(slope, tilt, Closed(SlopeTime, delta));
    }
    else
    {
        turn = FrameOf(*follow);
        bend = ahead = 0;
        slope = tilt;
    }
    view = turn * AngleAxis(ahead, Up) * AngleAxis(slope, Right);
}

void VirtualCamera::Follow(float delta)
{
    Object& self = Owner();
    if (follow)
    {
        const Vector3 step = follow->Position() - std::exchange(seen, follow->Position());
        if (glm::length(step) > Jump) settled = false;
        const float turned = DeltaAngle(seenHeading, follow->Angles().y);
        TurnWithObject(delta);
        const Quaternion back = glm::conjugate(view);
        const Vector3 oldGap = back * gap, move = back * step;
        for (int i = 0; i < 3; ++i) gap[i] = settled ? Gap(oldGap[i], move[i], damping[i], delta) : 0;
        gap = view * gap;
        point = seen - gap;
        Vector3 arm = view * Arm();
        if (comesNearer && foresight > 0) arm = TrailBelowCeilings(arm, step, turned, delta);
        if (comesNearer) ComeNearer(arm, delta);
        settled = true;
        self.SetPosition(point + arm * reach + dodge);
    }
    if (!lookAt) return;
    const std::optional<Vector3> target = View().target;
    self.SetRotation(target ? LookRotation(*target - self.Position()) : lookAt->Rotation());
}

CameraPose VirtualCamera::View() const
{
    CameraPose shot{Owner().Position(), Owner().Rotation(), fieldOfView, nearDistance, farDistance, {}};
    if (!lookAt) return shot;
    const float raised = rise > 0 ? dodge.y / rise : 0; // then it looks down on the object, and less far ahead
    // A point on its own side of the object comes nearer with it, or it would turn aside or round to see it.
    const auto own = [&](int axis) { return lookOffset[axis] * offset[axis] > 0 ? reach[axis] : 1; };
    const Vector3 ahead = lookOffset * Vector3(own(0), 1, own(2) * (1 - raised / 2));
    const Vector3 target = lookAt->Position() + (lookAt == follow ? view : lookAt->Rotation()) * ahead;
    if (glm::distance(target, shot.position) > OnSpot) shot.target = target;
    return shot;
}

}
