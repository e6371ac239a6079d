/*
 * Fills in what the older menus share, once OlderMenu has started: a localised message and the
 * picture of a random garage car.
 */
#include "older/levels/level_menu.h"

#include "core/state/remote_values.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "framework/localisation/global_localisation.h"
#include "garage/catalogue/car_dynamic_data.h"

SCENE_FIELDS(LevelMenu, gracePlayMsg, CarOnGarageBtn)

void LevelMenu::OnStart()
{
    OlderMenu::OnStart();
    if (gracePlayMsg)
        gracePlayMsg->SetText(GlobalLocalisation::GetTextOrKey(KRVGameConstants::Grace_plays_message.Get()));
    constexpr int Cars = 9;
    const auto cars = CarDynamicData::Instance();
    const size_t number = random::Int(1, Cars);
    // The number counts from 1, hence the - 1 below. If 7 is drawn and there are five cars, the
    // picture stays.
    if (CarOnGarageBtn && cars && number <= cars->SortedDynamicCars.size())
        CarOnGarageBtn->sprite =
            resources::Load<Sprite>("CarsImage/" + cars->SortedDynamicCars[number - 1]->CarName + "_Image");
}
