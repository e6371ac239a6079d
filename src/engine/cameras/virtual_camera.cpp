#include "engine/cameras/virtual_camera.h"

#include "engine/physics/physics.h"
#include "engine/render/running.h"

namespace engine
{

SCENE_FIELDS(VirtualCamera, priority, follow, lookAt, offset, frame, heading, damping, turnDamping, lookOffset,
             comesNearer, fieldOfView, nearDistance, farDistance, blendTime)

namespace
{

constexpr float Jump = 10;     // metres in a frame: no car is that fast
constexpr float OnSpot = 0.1f; // metres from the target at which a direction to it means nothing

constexpr float Nearest = 0.4f;                // share of the arm
constexpr float Clearance = 0.4f;              // metres to what it comes in front of, and half the width of a post
constexpr float ComeNearer = 0.2f, GoBack = 2; // seconds

// How much of a gap closes within delta, when all but a hundredth of it does in `seconds`.
float Closed(float seconds, float delta) { return seconds > 0 ? 1 - std::exp(-4.6f * delta / seconds) : 1; }

}

CameraView CameraView::Between(const CameraView& from, const CameraView& to, float share)
{
    CameraView view;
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

// How much of the way from the followed object to the end of the arm nothing wide stands in.
float VirtualCamera::FreeShare(Vector3 arm) const
{
    const Vector3 from = follow->Position() + Up, way = point + arm - from;
    const float length = glm::length(way);
    if (length < OnSpot) return 1;
    const Vector3 side = Normalized(glm::cross(Up, way)) * Clearance;
    float free = 0;
    for (const Vector3& start : {from - side, from + side})
    {
        const auto hits = physics::RaycastAll({start, way / length}, length + Clearance);
        const auto hit = std::ranges::find_if(
            hits, [&](const physics::Hit& one) { return !one.collider->Owner().IsChildOf(*follow); });
        if (hit == hits.end()) return 1;
        free = std::max(free, hit->distance - Clearance);
    }
    return Clamp(free / length, Nearest, 1.0f);
}

void VirtualCamera::Follow(float delta)
{
    Object& self = Owner();
    if (follow)
    {
        const Vector3 gap = follow->Position() - point;
        if (glm::length(gap) > Jump) settled = false;
        turn = settled ? glm::slerp(turn, FrameOf(*follow), Closed(turnDamping, delta)) : FrameOf(*follow);
        Vector3 step = glm::conjugate(turn) * gap;
        if (settled)
            for (int i = 0; i < 3; ++i) step[i] *= Closed(damping[i], delta);
        point += turn * step;
        Vector3 arm = turn * Arm();
        if (comesNearer)
        {
            const float free = FreeShare(arm);
            nearness = settled ? Lerp(nearness, free, Closed(free < nearness ? ComeNearer : GoBack, delta)) : free;
            arm *= Vector3(nearness, 1, nearness); // at its height, to look over the object's roof
        }
        settled = true;
        self.SetPosition(point + arm);
    }
    if (!lookAt) return;
    const std::optional<Vector3> target = View().target;
    self.SetRotation(target ? LookRotation(*target - self.Position()) : lookAt->Rotation());
}

CameraView VirtualCamera::View() const
{
    CameraView view{Owner().Position(), Owner().Rotation(), fieldOfView, nearDistance, farDistance, {}};
    if (!lookAt) return view;
    const Vector3 target = lookAt->Position() + lookAt->Rotation() * lookOffset;
    if (glm::distance(target, view.position) > OnSpot) view.target = target;
    return view;
}

}
