#include "ui/garage/customise/game_over_customization_handler.h"

#include "core/once.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "garage/customise/looks_offer.h"
#include "services/firebase_events_manager.h"
#include "ui/garage/customise/car_customisation_ui.h"

SCENE_FIELDS(GameOverCustomizationHandler, otherwise)
SCENE_NEEDS(GameOverCustomizationHandler, otherwise)
SCENE_OPERATIONS(GameOverCustomizationHandler, ShowCustomizationOption)

void GameOverCustomizationHandler::OnEnable()
{
    constexpr float Joy = 2; // seconds that he is told that the car is his
    otherwise->SetActive(true);
    CallLater("ShowCustomizationOption", Joy);
}

void GameOverCustomizationHandler::ShowCustomizationOption()
{
    if (!IsRunning()) return; // the card has gone
    CarCustomisation* car = CarCustomisationUI::Car();
    const auto offer = car ? NextLooks(*car->Options()) : std::nullopt;
    if (!offer) return;
    otherwise->SetActive(false);
    Get<CarCustomisationUI>()->Offer(*offer);
    Once("LevelEndOnBoarding");

    const DynamicCarProperties& record = car->Options()->Car();
    KRVFirebaseEventsManager::LevelEvent("display_upsell_levelend")
        .With("item_type", KindOf(offer->kind).Name())
        .With("item_name", record.CarName)
        .With("item_no", record.CarNumbInGarage)
        .With("item_category", text::ToLower(std::string(EnumName(record.CarCategory))))
        .With("action", "shown")
        .Send();
}
