// What the player does with the car on show: buying, trying and taking it.

#include "core/state/cars.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/scene.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "levels/level_data_manager.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
#include "services/rewarded_ad_placements.h"
#include "ui/garage/base_garage.h"
#include "vehicle/looks/car_customisation.h"

using namespace KRVGameConstants;
using namespace RewardedAdPlacements;

namespace
{

constexpr const char* Catalogue = "catalogue"; // the garage, in statistics

// On with the chapter that the player is in, or to the menu, where it can be opened.
void DriveOn(bool isStreetWaiting)
{
    levelFromSource = "garage";
    if (isStreetWaiting && levels::Restart()) return; // by day or by night, as it was
    if (IsChapterUnlocked(chapterMode)) return LevelDataManager::Instance()->LoadNextLogicalLevel();
    if (chapterMode == ChapterMode::FreeDrive) MainMenuState = MENUSTATE::FreeDrive_Menu;
    scenes::Load(Main_Menu());
}

}

void BaseGarage::Buy(PriceOptions currency)
{
    const auto car = Car();
    if (car && CarDeal(*car).Sells(currency) && BuyCar(*car, currency, Catalogue)) TellOfDeal(*car);
}

void BaseGarage::TellOfDeal(const DynamicCarProperties& car)
{
    ReInit();
    if (CarDeal(car).isOwn) sold();
}

void BaseGarage::WatchVideoToUnlockCar()
{
    const auto car = Car();
    if (!car || !CarDeal(*car).offersVideo) return;
    KRVAdHelper::AskForRewardedVideo(this, {.placement = Car_Video_Catalogue, .rewarded = [this, car] {
                                                CountVideoToOwn(*car, Catalogue, Car_Video_Catalogue);
                                                TellOfDeal(*car);
                                            }});
}

void BaseGarage::WatchVideoToTestDriveCar()
{
    const auto car = Car();
    if (!car || !CarDeal(*car).offersTestDriveVideo) return;
    KRVAdHelper::AskForRewardedVideo(this, {.placement = Test_Drive_Video_Catalogue, .rewarded = [this, car] {
                                                CountVideoToTry(*car, Catalogue, Test_Drive_Video_Catalogue);
                                                TellOfDeal(*car);
                                            }});
}

void BaseGarage::TestDriveCar()
{
    const auto car = Car();
    if (!car || !CarDeal(*car).isTestDriveReady) return;
    {
        const preferences::Together start;
        EndVisit();
        car_turn::Begin(CarTurn::Tried, car->CarName);
        IsTestDriveDone = false;
    }
    AnalyticsEvent selected = CarEvent("car_select", *car, "garage");
    if (const auto* looks = CurrentVisibleCar()->Get<CarCustomisation>()) looks->CarSelectAnalyticsEvent(selected);
    selected.Send();
    testDriveSource = "garage";
    DriveOn(cameFromStreet);
}

// A career goes on from the menu, where the player chooses a lesson.
void BaseGarage::SelectCar()
{
    const auto car = Car();
    if (!car || !CarDeal(*car).isOwn) return;
    car_turn::Choose(car->CarName);
    CarEvent("car_select", *car, "garage").Send();
    if (chapterMode != ChapterMode::Career) return DriveOn(cameFromStreet);
    levelFromSource = "garage";
    scenes::Load(Main_Menu());
}
