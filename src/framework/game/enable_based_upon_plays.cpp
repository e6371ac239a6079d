#include "framework/game/enable_based_upon_plays.h"

namespace framework
{

SCENE_FIELDS(EnableBasedUponNumberOfGamesPlayed, NumberOfLevels)
SCENE_FIELDS(EnableBasedUponNumberOfLevelsPlayed, NumberOfLevels)
SCENE_FIELDS(EnableBasedUponModulusOfGamesPlayed, Modulus)
SCENE_FIELDS(EnableBasedUponModulusOfLevelsPlayed, Modulus)

}
