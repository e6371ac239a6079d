#include "vehicle/looks/skid_marks.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(SkidMarks, markWidth, slip, mark, wheels)
SCENE_NEEDS(SkidMarks, mark)

void SkidMarks::OnStart()
{
    if (!mark) return;
    if (wheels.empty())
        for (WheelCollider* wheel : Owner().Root().GetAllInChildren<WheelCollider>()) wheels.push_back(wheel);
    for (size_t i = 0; i < wheels.size(); ++i)
    {
        auto* trail = Instantiate(*mark).Get<TrailRenderer>();
        if (!trail) return;
        trail->width = markWidth;
        trail->emits = false;
        darkest = trail->color.a;
        trails.push_back(trail);
    }
}

void SkidMarks::OnFrame()
{
    for (size_t i = 0; i < trails.size(); ++i)
    {
        if (!trails[i]) continue;
        WheelHit ground;
        const bool touches = wheels[i] && wheels[i]->GetGroundHit(ground);
        const float sliding = touches ? std::hypot(ground.forwardSlip, ground.sidewaysSlip) : 0;
        trails[i]->emits = sliding > slip;
        if (!trails[i]->emits) continue;
        trails[i]->Owner().SetPlace(ground.point, LookRotation(ground.forwardDirection, ground.normal));
        trails[i]->color.a = darkest * InverseLerp(slip * 0.5f, slip * 2, sliding);
    }
}

void SkidMarks::OnDestroy()
{
    for (auto& trail : trails)
        if (trail) Destroy(&trail->Owner());
}
