#include "framework/display/distance_weighted_items.h"

#include "engine/core/field_types.h"

namespace framework
{

SCENE_FIELDS(DistanceWeightValue, Distance, Weight)
SCENE_FIELDS(DistanceWeight, Weights)

}
