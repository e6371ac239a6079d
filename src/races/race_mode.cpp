#include "races/race_mode.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(RaceMode, coinsRequired, videoCountRequired, prizeValue)
SCENE_OPERATIONS(RaceMode, SetCoinsRequired, SetVideoCountRequired, SetPrizeValue)
