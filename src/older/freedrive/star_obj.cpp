#include "older/freedrive/star_obj.h"

#include "core/state/neighbours.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/physics.h"

SCENE_FIELDS(StarObj, starSpawnHeightFromGround, moveSpeed, myStar)
SCENE_NEEDS(StarObj, myStar)
SCENE_OPERATIONS(StarObj, DestroyThisStar)

void StarObj::OnCreate() { myStar->SetActive(false); }

void StarObj::OnStart() { pickup = Owner().GetInChildren<StarPickup>(true); }

void StarObj::DestroyThisStar() { Owner().Destroy(); }

void StarObj::OnFixedStep()
{
    if (!pickup || KRVGameConstants::neighbours.IsMissionActive()) return DestroyThisStar();
    const Vector3 down = -Owner().Up();
    const bool hangs = physics::Raycast({Owner().Position(), down}, starSpawnHeightFromGround).has_value();
    myStar->SetActive(hangs);
    if (!hangs) Owner().SetPosition(Owner().Position() + down * (static_cast<float>(moveSpeed) * time::FixedStep()));
}
