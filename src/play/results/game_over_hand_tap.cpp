#include "play/results/game_over_hand_tap.h"

#include "core/once.h"
#include "core/state/cars.h"
#include "engine/core/field_types.h"
#include "engine/core/object.h"

SCENE_FIELDS(GameOverHandTap, marker)

void GameOverHandTap::OnStart()
{
    constexpr std::string_view TooHigh = "kv_czy_001"; // what a hand points at lies behind this car
    const bool isNew = Once(marker);
    Owner().SetActive(isNew && KRVGameConstants::car.CarName != TooHigh);
}
