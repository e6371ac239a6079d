#include "play/results/game_over_hand_tap.h"

#include "core/once.h"
#include "engine/core/field_types.h"
#include "engine/core/object.h"
#include "garage/offers/first_offers.h"

SCENE_FIELDS(GameOverHandTap, marker)

void GameOverHandTap::OnStart()
{
    const bool isNew = Once(marker);
    Owner().SetActive(isNew && KRVGameConstants::car.CarName != first_offers::TooHigh);
}
