// What the player does with the car on show: buying, trying and taking it.

#include "core/state/cars.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/scene.h"
#include "freedrive/pass/entry_pass.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "levels/level_data_manager.h"
#include "races/challenge_data.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"
#include "ui/garage/base_garage.h"

using namespace KRVGameConstants;
using namespace RewardedAdPlacements;

namespace
{

constexpr const char* Catalogue = "catalogue"; // the garage, to those who hear of a deal

// The races lie open in the menu, and one of them can be driven; 0: none.
int OfferedRace()
{
    const auto ladder = ChallengeData::Instance();
    return chapterMode == ChapterMode::Challenge && ladder ? ladder->NextRace() : 0;
}

// False where that is the menu.
bool DriveOn(const BaseGarage& garage)
{
    using enum BaseGarage::WayOn;
    const BaseGarage::WayOn way = garage.LeadsTo();
    levelFromSource = "garage";
    if (garage.BackToStreet()) return true;
    if (way == Race) levels::Load(OfferedRace(), ChapterMode::Challenge);
    if (way == Street)
    {
        entry_pass::Enter();
        levels::Load(BaseGarage::City(), ChapterMode::FreeDrive);
    }
    return way != Menu;
}

}

BaseGarage::WayOn BaseGarage::LeadsTo() const
{
    const bool isCityOpen = IsChapterUnlocked(ChapterMode::FreeDrive) && entry_pass::MayDrive();
    if (cameFromStreet || (chapterMode == ChapterMode::FreeDrive && isCityOpen)) return WayOn::Street;
    return OfferedRace() ? WayOn::Race : WayOn::Menu;
}

int BaseGarage::City()
{
    const World* city = WorldOf(ChapterMode::FreeDrive);
    const Level* last = city && city->Levels ? city->Levels->Selected() : nullptr;
    return last ? last->Number - FirstLevelOf(ChapterMode::FreeDrive) + 1 : 1;
}

void BaseGarage::Buy(PriceOptions currency)
{
    const auto car = Car();
    if (!car || !CarDeal(*car).Sells(currency)) return;
    AskToBuy(*car, PriceOf(*car, currency), this, [this, car, currency] {
        if (BuyCar(*car, currency, Catalogue)) TellOfDeal(*car);
    });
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
        TryCar(*car);
    }
    carTaken(*car, "garage");
    testDriveSource = "garage";
    if (DriveOn(*this)) return;
    if (!IsChapterUnlocked(chapterMode)) return neighbours.OpenMenuTab(chapterMode);
    chapterMode = ChapterMode::Career; // no race is open
    LevelDataManager::Instance()->LoadNextLogicalLevel();
}

// No lesson begins by itself: the player chooses one in the menu.
void BaseGarage::SelectCar()
{
    const auto car = Car();
    if (!car || !CarDeal(*car).isOwn) return;
    car_turn::Choose(car->CarName);
    carTaken(*car, "garage");
    if (!DriveOn(*this)) neighbours.OpenMenuTab(chapterMode);
}
