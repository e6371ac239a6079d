#include "engine/cameras/target_group.h"

namespace engine
{

SCENE_FIELDS(TargetGroup::Member, object, weight)
SCENE_FIELDS(TargetGroup, members)

void TargetGroup::OnLateFrame()
{
    Vector3 sum(0);
    float weight = 0;
    for (const Member& member : members)
        if (member.object)
        {
            sum += member.object->Position() * member.weight;
            weight += member.weight;
        }
    if (weight > 0) Owner().SetPosition(sum / weight);
}

}
