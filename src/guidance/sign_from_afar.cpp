#include "guidance/sign_from_afar.h"

#include "engine/core/field_types.h"
#include "engine/render/camera.h"
#include "engine/ui/group.h"

SCENE_FIELDS(SignFromAfar, full, fades, gone)

void SignFromAfar::OnStart()
{
    place = Owner().LocalPosition();
    size = Owner().LocalScale();
}

void SignFromAfar::OnLateFrame()
{
    constexpr float Smallest = 0.3f;
    const Camera* camera = Camera::Main();
    if (!camera) return;
    Vector3 away = Owner().Position() - camera->Owner().Position();
    away.y = 0;
    const float distance = glm::length(away), share = Clamp(distance / full, Smallest, 1.0f);
    Owner().SetLocalPosition(place * Vector3(1, share, 1));
    Owner().SetLocalScale(size * share);
    if (distance > 0) Owner().SetRotation(LookRotation(away));
    Get<engine::Group>()->opacity = Clamp01((distance - gone) / (fades - gone));
}
