#include "ui/garage/customise/game_over_customization_handler.h"

#include "core/once.h"
#include "core/open_screens.h"
#include "core/state/cars.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/ui/interface.h"
#include "framework/game/game_manager.h"
#include "framework/localisation/global_localisation.h"
#include "garage/customise/looks_offer.h"
#include "garage/offers/first_offers.h"
#include "ui/garage/customise/car_customisation_ui.h"

SCENE_FIELDS(GameOverCustomizationHandler, otherwise, title, onBoardingSelectedGlow, tutorial)
SCENE_NEEDS(GameOverCustomizationHandler, otherwise, title, onBoardingSelectedGlow, tutorial)
SCENE_OPERATIONS(GameOverCustomizationHandler, ShowCustomizationOption)

// A price takes the place of "drive now". So that nobody buys who means to drive, that doesn't show before.
Routine GameOverCustomizationHandler::ShowOnceCarIsThere()
{
    constexpr float Patience = 3; // seconds
    const Ref<Object> drive = Get<CarCustomisationUI>()->pricing->driveNow;
    otherwise->SetActive(false);
    if (drive) drive->SetActive(false);
    const double latest = time::RealNow() + Patience;
    do co_await NextFrame(); // at least one, for the options to close as they start
    while (!CarCustomisationUI::Car() && time::RealNow() < latest);
    otherwise->SetActive(true);
    if (drive) drive->SetActive(true);
    ShowCustomizationOption();
}

void GameOverCustomizationHandler::Introduce()
{
    first_offers::End();
    if (OpenScreens::Has(GameScreen::GameOver)) StartRoutine(ShowTutorial()); // other screens have no room
}

// Not behind a window, such as that with cars on offer, which comes a moment after this card.
Routine GameOverCustomizationHandler::ShowTutorial()
{
    co_await RealSeconds(1);
    co_await Until([this] { return ui::FreePointOf(Get<CarCustomisationUI>()->buttons.front()->Owner()).has_value(); });
    tutorial->SetActive(Once("LooksTutorial"));
}

void GameOverCustomizationHandler::OnCreate()
{
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &GameOverCustomizationHandler::WriteTitle);
}

void GameOverCustomizationHandler::WriteTitle()
{
    const std::string kind = GlobalLocalisation::GetTextOrKey(fmt::format("Looks.{}", EnumName(offered)));
    title->SetText(GlobalLocalisation::FormatText("Looks.ForYourCar", {kind}));
}

void GameOverCustomizationHandler::ShowCustomizationOption()
{
    CarCustomisation* car = CarCustomisationUI::Car();
    auto offer = car ? NextLooks(*car->Options()) : std::nullopt;
    if (!offer) return;
    otherwise->SetActive(false);
    title->Owner().SetActive(true);
    offered = offer->kind;
    WriteTitle();
    const bool isFirst = !first_offers::AreKnown();
    if (isFirst && !car->Options()->IsUnlocked(offer->kind, 0)) offer->option = 0; // the cheapest
    if (isFirst) offer->order = {offer->option};
    Get<CarCustomisationUI>()->Offer(*offer);
    onBoardingSelectedGlow->SetActive(isFirst);
    if (isFirst) KRVGameConstants::car = car->Options()->Car(); // the one that the first words are about
    presented(offer->kind, isFirst);
    if (isFirst) Introduce();
}
