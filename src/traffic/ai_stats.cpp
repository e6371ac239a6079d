#include "traffic/ai_stats.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(AIStats, CurrentHealth)
