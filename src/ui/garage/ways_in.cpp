#include "ui/garage/ways_in.h"

#include "core/once.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "framework/game/game_manager.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"
#include "services/firebase_helper.h"
#include "ui/garage/base_garage.h"
#include "ui/promotion/feature_upsell_manager.h"

SCENE_FIELDS(GarageBackButtonFunction)
SCENE_FIELDS(GarageBlipNewCars)
SCENE_OPERATIONS(GarageBlipNewCars, GarageClickedByUpdatedUser)
SCENE_FIELDS(ShowGarageWelcomeScreen, CarToShow)

using namespace KRVGameConstants;

namespace
{

constexpr const char* SeenNewCars = "garage_new_cars";
Stored<std::vector<std::string>> seenWithinReach{"GarageSeenCars", std::vector<std::string>{}};

// For keys or blueprints: coins are always for something.
std::vector<std::string> CarsWithinReach()
{
    std::vector<std::string> cars = CarDynamicData::Ids();
    std::erase_if(cars, [](const std::string& name) {
        const auto car = CarDynamicData::Find(name);
        return std::ranges::none_of(
            std::array{PriceOptions::KEYS, PriceOptions::BLUEPRINTS}, [&](PriceOptions currency) {
                return car && CarDeal(*car).Sells(currency) && CanSpend(PriceOf(*car, currency));
            });
    });
    return cars;
}

// The first of them that wasn't when the player last looked; none: "".
std::string NewWithinReach()
{
    const std::vector<std::string> seen = seenWithinReach;
    for (const std::string& car : CarsWithinReach())
        if (std::ranges::count(seen, car) == 0) return car;
    return "";
}

}

void GarageBackButtonFunction::GoBack()
{
    log::Debug("Garage back button ");
    Report("garage");
    if (ClosePopup() || TakesStep()) return;
    const auto garage = BaseGarage::Instance();
    if (!garage || !garage->BackToStreet()) scenes::Load(Main_Menu());
}

void GarageBlipNewCars::OnStart()
{
    if (IsNewcomer()) Once(SeenNewCars); // to whom all cars are new
    log::Debug("condition {}", WasOnce(SeenNewCars) ? 2 : 1);
    std::vector<std::string> seen = seenWithinReach;
    std::erase_if(seen,
                  [cars = CarsWithinReach()](const std::string& car) { return std::ranges::count(cars, car) == 0; });
    seenWithinReach = seen; // what he has spent on another car may be enough again one day
    Owner().SetActive(!WasOnce(SeenNewCars) || !NewWithinReach().empty());
}

void GarageBlipNewCars::GarageClickedByUpdatedUser()
{
    Once(SeenNewCars);
    if (const std::string car = NewWithinReach(); !car.empty())
        car_turn::Begin(CarTurn::Offered, car); // the garage opens at it
    seenWithinReach = CarsWithinReach();
}

void ShowGarageWelcomeScreen::OnStart()
{
    if (WasOnce("ftue_open_garage")) return; // who has been there needs no invitation
    const auto promotion = FeatureUpsellManager::Instance();
    if (DialogInstance::ShownCount() > 0 || (promotion && promotion->IsOpen())) return; // the next time, then
    if (!Once("FTUE_GarageWelcome")) return;
    log::Debug("Show Garage Welcome Screen-----------");
    Get<DialogInstance>()->Show({.TextKey = "GarageWelcome.Text",
                                 .Sprite = resources::Load<Sprite>("CarsImage/" + CarToShow + "_Image"),
                                 .DoneCallback = {this, &ShowGarageWelcomeScreen::DoneCallback},
                                 .Buttons = DialogButtonsType::Custom});
}

void ShowGarageWelcomeScreen::DoneCallback(DialogInstance& dialog)
{
    if (dialog.DialogResult == DialogResultType::Ok) ShowGarage();
    if (dialog.DialogResult == DialogResultType::Cancel)
        AnalyticsEvent("garage_welcome_popup").With("tap", "close").SendWithNext();
}

void ShowGarageWelcomeScreen::ShowGarage() const
{
    AnalyticsEvent("garage_welcome_popup").With("tap", "show").Send();
    car_turn::Begin(CarTurn::Linked, CarToShow);
    isGarageGreeting = true;
    GameManager::LoadSceneWithTransitions(SceneName::GARAGE);
}
