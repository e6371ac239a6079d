// Statistics of the garage and of the paint shop, also where that stands beside the result of a drive.

#include "core/once.h"
#include "core/open_screens.h"
#include "core/state/progress.h"
#include "engine/core/text.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "garage/garage_statistics.h"
#include "play/level/end_level_event.h"
#include "services/statistics.h"
#include "ui/garage/base_garage.h"
#include "ui/garage/customise/car_customisation_ui.h"
#include "ui/garage/customise/game_over_customization_handler.h"

using namespace KRVGameConstants;
using namespace KRVFirebaseEventsManager;

namespace
{

using Car = DynamicCarProperties;

// ---- The garage

LISTENS(BaseGarage::opening, [](bool isFirst, const std::string& source) {
    if (isFirst)
    {
        AnalyticsEvent("ftue").With("open_garage", "shown").SendWithNext();
        AnalyticsEvent("ftue_open_garage").With("shown", "shown").SendWithNext();
    }
    if (source != "pause_screen") return;
    CountAbandonedLevel("abandoned_pause_garage");
    GetEndLevelControls("abandoned_pause_garage");
})

LISTENS(BaseGarage::seen, [](const Car& car, const std::string& button) {
    AnalyticsEvent view = CarEvent("car_view", car, "garage");
    if (button == "category_button") view.With("chapter_played", ChapterPlayed());
    view.With("button_name", button).With("action", "tap").Send();
})

// What a car wears is only told of one that is tried.
LISTENS(carTaken, [](const Car& car, const std::string& source) {
    AnalyticsEvent select = CarEvent("car_select", car, source);
    const Object* shown = car_turn::IsOn(CarTurn::Tried) ? BaseGarage::Instance()->CurrentVisibleCar() : nullptr;
    if (const auto* looks = shown ? shown->Get<CarCustomisation>() : nullptr) looks->CarSelectAnalyticsEvent(select);
    select.Send();
})

// ---- The paint shop

LISTENS(CarCustomisationUI::opening, [](CustomiseOptions kind) {
    const std::string tab = kind == CustomiseOptions::COLORS  ? "paint"
                            : kind == CustomiseOptions::NEONS ? "neon"
                                                              : KindOf(kind).Name();
    LevelEvent("tap_screen_button").With("source", "garage").With("button_name", tab).Send();
})

LISTENS(CarCustomisation::tapped, [](const CarOptions& car, CustomiseOptions kind, int option) {
    SelectCustomisation(car.Car().CarName, KindOf(kind).Name(), option + 1, !car.IsUnlocked(kind, option));
    if (OpenScreens::Has(GameScreen::GameOver) && !WasOnce("LevelEndOnBoarding"))
        FTUEEndScreen("tap_ftue_upsell_levelend", KindOf(kind).FirstName(), "tap");
})

LISTENS(CarCustomisation::wantsVideo, [](CustomiseOptions kind) {
    LevelEvent("tap_screen_button")
        .With("button_name", std::string(KindOf(kind).word) + "_video")
        .With("source", OpenScreens::Has(GameScreen::Garage) ? "catalog" : "levelend")
        .Send();
})

LISTENS(CarCustomisationUI::resetting, [](bool isAll) {
    const CarOptions& options = *CarCustomisationUI::Car()->Options();
    const auto kind = CarCustomisationUI::Instance()->CurrentMode();
    AnalyticsEvent event(isAll ? "tap_clear_all" : "tap_clear");
    if (!kind || kind == CustomiseOptions::COLORS) event.With("action", "tap"); // the other kinds never had it
    event.With("item_name", options.Car().CarName).With("item_no", options.Car().CarNumbInGarage);
    if (kind) event.With("type", KindOf(*kind).Name()).With("type_no", options.Chosen(*kind));
    event.With("item_category", options.Car().CategoryWord()).Send();
})

LISTENS(GameOverCustomizationHandler::presented, [](CustomiseOptions kind, bool isFirst) {
    if (isFirst) FTUEEndScreen("display_ftue_upsell_levelend", KindOf(kind).FirstName(), "shown");
    const Car& car = CarCustomisationUI::Car()->Options()->Car();
    LevelEvent("display_upsell_levelend")
        .With("item_type", KindOf(kind).OfferName())
        .With("item_name", text::ToLower(car.CarName))
        .With("item_no", car.CarNumbInGarage)
        .With("item_category", car.CategoryWord())
        .With("action", "shown")
        .Send();
})

}
