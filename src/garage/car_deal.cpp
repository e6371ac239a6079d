#include "garage/car_deal.h"

#include "core/state/cars.h"
#include "core/state/remote_values.h"
#include "garage/catalogue/car_dynamic_data.h"

using namespace KRVGameConstants;

namespace
{
using Car = DynamicCarProperties;

constexpr struct
{
    PriceOptions currency;
    bool Car::*isOpen;
    int Car::*price;
} CarPrices[]{{PriceOptions::VIDEO, &Car::UnlockByAds, &Car::AdsValue},
              {PriceOptions::KEYS, &Car::UnlockByKeys, &Car::KeysValue},
              {PriceOptions::COINS, &Car::UnlockByCoin, &Car::CoinValue},
              {PriceOptions::BLUEPRINTS, &Car::UnlockByBluePrints, &Car::BluePrintsValue}};

bool IsFree(const Car& car)
{
    return !car.UnlockByXP && !car.UnlockBySpecificBluePrints && !car.IsTestDrive &&
           std::ranges::none_of(CarPrices, [&](const auto& way) { return car.*way.isOpen; });
}

}

CarDeal::CarDeal(const Car& car) : isOwn(IsCarUnlocked(car.CarName) || IsFree(car)), car(car)
{
    if (isOwn) return;
    if (isTestDriveVisibleInGarage == 1 && car.IsTestDrive)
    {
        const auto cars = CarDynamicData::Instance();
        offersTestDriveVideo = !IsCarTestDriveUnlocked(car.CarName);
        isTestDriveReady = !offersTestDriveVideo && cars && cars->GetTestDriveBalance(car.CarName) > 0;
    }
    offersVideo = car.UnlockByAds && !isTestDriveReady && !offersTestDriveVideo;
    needsExperience = car.UnlockByXP;
    needsOwnBluePrints = car.UnlockBySpecificBluePrints;
}

bool CarDeal::Sells(PriceOptions currency) const
{
    return !isOwn && !isTestDriveReady && currency != PriceOptions::VIDEO && PriceOf(car, currency).count > 0;
}

bool MayDrive(const std::string& name)
{
    const auto car = CarDynamicData::Find(name);
    if (!car) return false;
    const CarDeal deal(*car);
    return deal.isOwn || deal.isTestDriveReady;
}

Amount PriceOf(const Car& car, PriceOptions currency)
{
    const auto* way = std::ranges::find(CarPrices, currency, [](const auto& one) { return one.currency; });
    return {currency, car.*way->isOpen ? car.*way->price : 0};
}

std::optional<std::string> BuyCar(const Car& car, PriceOptions currency)
{
    const Amount price = PriceOf(car, currency);
    if (IsCarUnlocked(car.CarName) || price.count <= 0) return {};
    const preferences::Together purchase;
    const auto source = Spend(price, SpentOn::Cars);
    if (source) UnlockCar(car.CarName);
    return source;
}

Stored<int> VideosToOwn(const Car& car) { return {car.CarName + "_NoAdsWatched", car.AdsValue}; }
Stored<int> VideosToTry(const Car& car) { return {car.CarName + "_NoTestDriveAdsWatched", car.TestDriveAdsValue}; }
