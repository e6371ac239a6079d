// Every fifth win brings three cars at once: one that is a little too dear and a cheaper one, each at the price of the
// next cheaper cars, and one at its own price.
//
//     if (const auto cars = CarUpsellManager::SelectCars(coins); !cars.empty()) ...
#pragma once

#include "garage/catalogue/car_record.h"

#include <memory>
#include <span>
#include <vector>

struct CarUpsellDataToShow
{
    std::shared_ptr<DynamicCarProperties> car;
    int originalPrice = 0, carPurchasePrice = 0; // coins; the second is what is paid
};

namespace CarUpsellManager
{

inline constexpr int CountToShowPopup = 5; // wins

// The cars that take part, the first to be offered among cars of one price.
std::span<const char* const> CarNameListToShow();

struct CarSelectData
{
    bool CarUnlocked, CarAssetbundle, CarAssetbundleDownloaded, CarShown;
};
// Whether it is this car's turn.
inline bool CarSelect(const CarSelectData& car)
{
    return !car.CarUnlocked && (!car.CarAssetbundle || car.CarAssetbundleDownloaded) && !car.CarShown;
}

void CountWin();
int LevelCurrentCount(); // wins since the last offer
// Three cars, or none: where it isn't time, or there are too few coins or too many cars. Then the wins count from 0 again.
std::vector<CarUpsellDataToShow> SelectCars(int coins);
// All cars may be shown again: the catalogue was read, or one of the three was bought.
void BeginAnew();

}
