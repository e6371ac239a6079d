#include "vehicle/driving/road_grip.h"

#include "engine/core/field_types.h"
#include "engine/render/running.h"

using engine::Running;

SCENE_FIELDS(RoadGrip, share)

void RoadGrip::OnEnable() { Running<RoadGrip>::Add(*this); }
void RoadGrip::OnDisable() { Running<RoadGrip>::Remove(*this); }

float RoadGrip::Current()
{
    float least = 1;
    for (const RoadGrip* each : Running<RoadGrip>::All()) least = std::min(least, each->share);
    return least;
}
