/*
 * Loads the garage from a button, and shows an object on a car just when the garage is among the
 * open screens.
 */
#include "older/garage/garage_parts.h"

#include "core/open_screens.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"

SCENE_FIELDS(GarageButton)
SCENE_OPERATIONS(GarageButton, OpenGarage)
SCENE_FIELDS(DisableCaliberInGame, CaliberObject)

void GarageButton::OpenGarage() const { scenes::Load(KRVGameConstants::SceneName::GARAGE); }

void DisableCaliberInGame::OnEnable()
{
    if (CaliberObject) CaliberObject->SetActive(OpenScreens::Has(GameScreen::Garage));
}
