#include "ui/helpers/language_layout.h"

#include "engine/core/field_types.h"
#include "engine/ui/box.h"
#include "engine/ui/canvas.h"

SCENE_FIELDS(ArabicUIFixer)
SCENE_FIELDS(ArabicArrow)

void FollowsLanguage::OnStart()
{
    RunOnMessage::OnStart();
    Apply();
}

bool FollowsLanguage::RunMethod(const LocalisationChangedMessage&)
{
    Apply();
    return true;
}

void ArabicUIFixer::Apply()
{
    if (auto* box = Get<Box>()) return void(box->fromRight = Canvas::readsFromRight);
    if (std::exchange(isMirrored, Canvas::readsFromRight) == Canvas::readsFromRight) return;
    const Vector3 place = Owner().LocalPosition(), angles = Owner().LocalAngles();
    Owner().SetLocalPosition({-place.x, place.y, place.z});
    Owner().SetLocalAngles({angles.x, -angles.y, -angles.z});
}

void ArabicArrow::Apply()
{
    Vector3 scale = Owner().LocalScale();
    scale.x = std::abs(scale.x) * (Canvas::readsFromRight ? -1 : 1);
    Owner().SetLocalScale(scale);
}
