#include "services/service_stubs.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(LevelPNS, pnsObj)
