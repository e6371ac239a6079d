#include "ui/garage/customise/game_over_customization_handler.h"

#include "core/once.h"
#include "core/open_screens.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "garage/customise/looks_offer.h"
#include "services/firebase_events_manager.h"
#include "ui/garage/customise/car_customisation_ui.h"

SCENE_FIELDS(GameOverCustomizationHandler, otherwise, onBoardingSelectedGlow, tutorial)
SCENE_NEEDS(GameOverCustomizationHandler, otherwise, onBoardingSelectedGlow, tutorial)
SCENE_OPERATIONS(GameOverCustomizationHandler, ShowCustomizationOption)

// What the offer is called in statistics.
static std::string NameOfOffer(CustomiseOptions kind)
{
    return kind == CustomiseOptions::NEONS      ? "neonlight"
           : kind == CustomiseOptions::SPOILERS ? "spoiler"
                                                : KindOf(kind).Name();
}

void GameOverCustomizationHandler::OnEnable()
{
    constexpr float Joy = 2; // seconds for the news that the car is the player's
    otherwise->SetActive(true);
    CallLater("ShowCustomizationOption", Joy);
}

void GameOverCustomizationHandler::Introduce(const LooksOffer& offer) const
{
    Once("LevelEndOnBoarding");
    tutorial->SetActive(OpenScreens::Has(GameScreen::GameOver) && Once("custTut")); // other screens have no room
    KRVFirebaseEventsManager::FTUEEndScreen("display_ftue_upsell_levelend", KindOf(offer.kind).Name(), "shown");
}

void GameOverCustomizationHandler::ShowCustomizationOption()
{
    if (!IsRunning()) return; // the card has gone
    CarCustomisation* car = CarCustomisationUI::Car();
    auto offer = car ? NextLooks(*car->Options()) : std::nullopt;
    if (!offer) return;
    otherwise->SetActive(false);
    const bool isFirst = !WasOnce("LevelEndOnBoarding");
    if (isFirst && !car->Options()->IsUnlocked(offer->kind, 0)) offer->option = 0; // the cheapest
    if (isFirst) offer->order = {offer->option};
    Get<CarCustomisationUI>()->Offer(*offer);
    onBoardingSelectedGlow->SetActive(isFirst);
    if (isFirst) Introduce(*offer);

    const DynamicCarProperties& record = car->Options()->Car();
    KRVFirebaseEventsManager::LevelEvent("display_upsell_levelend")
        .With("item_type", NameOfOffer(offer->kind))
        .With("item_name", text::ToLower(record.CarName))
        .With("item_no", record.CarNumbInGarage)
        .With("item_category", text::ToLower(std::string(EnumName(record.CarCategory))))
        .With("action", "shown")
        .Send();
}
