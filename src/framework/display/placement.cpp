#include "framework/display/placement.h"

#include "engine/app/screen.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "framework/items/level_manager.h"

namespace framework
{

using engine::Vector3;

SCENE_FIELDS(AlignScreenBounds, Border, Offset)
SCENE_FIELDS(CenterInCamera, Offset)
SCENE_FIELDS(FixedMovement, Speed, OnlyWhenLevelRunning)
SCENE_FIELDS(FixedRotation, Space, XAngle, YAngle, ZAngle, OnlyWhenLevelRunning)
SCENE_FIELDS(LookAtTransform, LookAtTansform)
SCENE_FIELDS(MoveWithTransform, Target, Smoothing, FreezeX, FreezeY, FreezeZ)
SCENE_FIELDS(ObjectDestroyer, DestroyMode, DestroyTag)

namespace
{
bool MayMove(bool onlyWhenLevelRunning)
{
    return !onlyWhenLevelRunning || (LevelManager::IsActive() && LevelManager::Instance()->IsLevelRunning());
}
}

void AlignScreenBounds::OnStart()
{
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const bool isFar = Border == BorderType::Top || Border == BorderType::Right;
    const Vector3 corner = camera->ScreenToWorld(isFar ? Vector3(screen::Width(), screen::Height(), 0) : Vector3(0));
    const int axis = Border == BorderType::Top || Border == BorderType::Bottom ? 1 : 0;
    Vector3 position = Owner().Position();
    position[axis] = corner[axis] + Offset;
    Owner().SetPosition(position);
}

void CenterInCamera::OnStart() { Owner().SetPosition(Owner().Position() + Vector3(0, 0, Offset.z)); }

void CenterInCamera::OnFrame()
{
    if (const Camera* camera = Camera::Main())
        Owner().SetPosition({Vector2(camera->Owner().Position() + Offset), Owner().Position().z});
}

void FixedMovement::OnFrame()
{
    if (MayMove(OnlyWhenLevelRunning))
        Owner().SetPosition(Owner().Position() + Owner().Rotation() * Speed * time::Delta());
}

void FixedRotation::OnFrame()
{
    if (!MayMove(OnlyWhenLevelRunning)) return;
    const Quaternion turn = FromEuler(Vector3(XAngle, YAngle, ZAngle) * time::Delta());
    const Quaternion now = Owner().Rotation();
    Owner().SetRotation(Space == SpaceType::World ? turn * now : now * turn);
}

void LookAtTransform::OnLateFrame()
{
    if (LookAtTansform) Owner().LookAt(LookAtTansform->Position());
}

void MoveWithTransform::OnStart()
{
    if (Target) offset = Owner().Position() - Target->Position();
}

void MoveWithTransform::OnFixedStep()
{
    if (!Target) return;
    const Vector3 now = Owner().Position();
    Vector3 goal = Target->Position() + offset;
    if (FreezeX) goal.x = now.x;
    if (FreezeY) goal.y = now.y;
    if (FreezeZ) goal.z = now.z;
    Owner().SetPosition(Lerp(now, goal, Smoothing * time::Delta()));
}

void ObjectDestroyer::OnTriggerEnter(Collider& other) { Touch(other.Owner()); }

void ObjectDestroyer::OnCollisionEnter(const Collision& collision) { Touch(collision.OtherObject()); }

void ObjectDestroyer::Touch(Object& other)
{
    if (!DestroyTag.empty() && !other.HasTag(DestroyTag)) return;
    Destroy(DestroyMode == DestroyModeType::DestroyCollidingGameObject ? &other : other.Parent());
}

}
