#include "garage/offers/car_upsell_system.h"

#include "content/asset_bundle_download_manager.h"
#include "economy/score_manager.h"
#include "garage/catalogue/car_dynamic_data.h"

using namespace KRVGameConstants;
using enum CarUpsellStatus;

namespace
{
using namespace CarUpsellSystem;
using Offer = std::shared_ptr<DynamicCarProperties>;

void MoveOn()
{
    CarUpsellOrderCounter = (CarUpsellOrderCounter + 1) % static_cast<int>(CarUpsellOrder.size());
    CarUpsellState = RESET;
    isInterestShownInCarUpsell = false;
}

// From the car whose turn it is; the list is a ring.
Offer FindOffer(bool isOwned)
{
    for (size_t step = 0; step < CarUpsellOrder.size(); ++step, MoveOn())
    {
        const auto car = CarDynamicData::Find(CarUpsellOrder[CarUpsellOrderCounter]);
        if (!car || IsCarUnlocked(car->CarName) != isOwned) continue;
        if (isOwned && CurrentCar == car->CarName) continue;
        if (!car->isAssetBundle || AssetBundleDownloadManager::IsCarDownloaded(car->CarName)) return car;
    }
    return nullptr;
}

CarUpsellStatus Next(const DynamicCarProperties& car)
{
    const int left = VideosToTry(car);
    const bool isHalfWay = left > 0 && left < car.TestDriveAdsValue;
    switch (CarUpsellState)
    {
    case TEST_DRIVE: return car.UnlockByCoin && !isHalfWay ? COINS : TEST_DRIVE;
    case COINS: return RESET;
    default: return TEST_DRIVE;
    }
}

// Its price has been named once, and the player can't save up for it in a few lessons.
bool IsFarTooDear()
{
    constexpr int Reach = 3; // times his purse
    const auto car = CarUpsellOrderCounter < 0 ? nullptr : CarDynamicData::Find(CarUpsellOrder[CarUpsellOrderCounter]);
    return car && CarUpsellState == COINS && car->CoinValue > Reach * ScoreManager::GetCoinBalance();
}

}

Offer CarUpsellSystem::NextOffer()
{
    const preferences::Together offer;
    isInteracted = false;
    if (!isInterestShownInCarUpsell || CarUpsellOrderCounter < 0 || IsFarTooDear())
    {
        prevCarUpsellState = CarUpsellState;
        MoveOn();
    }
    if (const Offer car = FindOffer(false))
    {
        CarUpsellState = Next(*car);
        if (CarUpsellState == TEST_DRIVE) isInterestShownInCarUpsell = false;
        return car;
    }
    const Offer own = FindOffer(true);
    MoveOn();
    CarUpsellState = NONE;
    return own ? own : CarDynamicData::Find(DefaultCar);
}

void CarUpsellSystem::ShowInterest(std::string_view car)
{
    const auto place = std::ranges::find(CarUpsellOrder, car);
    if (place == CarUpsellOrder.end()) return;
    CarUpsellOrderCounter = static_cast<int>(place - CarUpsellOrder.begin());
    CarUpsellState = TEST_DRIVE;
    isInterestShownInCarUpsell = true;
}
