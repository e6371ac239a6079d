#include "play/results/game_over_hand_tap.h"

#include "core/once.h"
#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(GameOverHandTap, marker)

void GameOverHandTap::OnStart() { Owner().SetActive(Once(marker)); }
