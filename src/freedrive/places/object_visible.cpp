#include "freedrive/places/object_visible.h"

SCENE_FIELDS(ObjectVisible)
