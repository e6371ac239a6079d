#include "garage/offers/car_offer.h"

#include "core/state/progress.h"
#include "core/state/run.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "garage/offers/car_upsell_system.h"
#include "services/rewarded_ad_placements.h"

using namespace KRVGameConstants;
using namespace CarUpsellSystem;

CarOffer::Panel CarOffer::GetPanel() const
{
    if (IsCarUnlocked(car->CarName) || CarUpsellState == CarUpsellStatus::NONE) return Panel::Unlocked;
    return CarUpsellState == CarUpsellStatus::TEST_DRIVE ? Panel::TestDrive : Panel::Locked;
}

bool CarOffer::IsForVideos() const { return CarUpsellState == CarUpsellStatus::VIDEO; }
bool CarOffer::IsTestDriveEarned() const { return IsCarTestDriveUnlocked(car->CarName); }
int CarOffer::VideosToTry() const { return ::VideosToTry(*car); }
int CarOffer::VideosToOwn() const { return ::VideosToOwn(*car); }

// ---- Owning it

void CarOffer::CountTestDriveVideo()
{
    isInterestShownInCarUpsell = true; // it waits for the other videos
    CountVideoToTry(*car, place.source, place.testDriveVideo);
    TakeIfOwned();
}

void CarOffer::CountVideo()
{
    CountVideoToOwn(*car, place.source, RewardedAdPlacements::Car_Video_Levelend);
    TakeIfOwned();
}

void CarOffer::Buy()
{
    isInterestShownInCarUpsell = true;
    Count("tap");
    const preferences::Together purchase;
    BuyCar(*car, PriceOptions::COINS, place.source);
    TakeIfOwned();
}

void CarOffer::TakeIfOwned() const
{
    if (!IsCarUnlocked(car->CarName)) return;
    Drive();
    carTaken(*car, place.source);
}

// ---- Driving it

void CarOffer::Try()
{
    const preferences::Together start;
    IsCarTestDriveUnlocked(car->CarName) = false;
    ::VideosToTry(*car).Reset();
    testDriveSource = place.source;
    TryCar(*car);
}

void CarOffer::Drive() const { car_turn::Choose(car->CarName); }
