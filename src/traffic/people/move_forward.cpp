#include "traffic/people/move_forward.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"

#include <charconv>

SCENE_FIELDS(MoveForward, speed)

void MoveForward::OnStart() { mesh = Owner().GetInChildren<MeshRenderer>(); }

void MoveForward::OnFrame()
{
    if (mesh && mesh->IsVisible())
        Owner().SetPosition(Owner().Position() + Owner().Forward() * (speed * time::Delta()));
}
