// Every fifth win brings three cars at once: one that is a little too dear and a cheaper one, each at the price of the
// next cheaper cars, and one at its own price.
//
//     if (const auto cars = CarUpsellManager::SelectCars(coins); !cars.empty()) ...
#pragma once

#include "garage/catalogue/car_record.h"

#include <memory>
#include <vector>

struct CarUpsellDataToShow
{
    std::shared_ptr<DynamicCarProperties> car;
    int originalPrice = 0, carPurchasePrice = 0; // coins; the second is what is paid
};

namespace CarUpsellManager
{

inline constexpr int CountToShowPopup = 5; // wins

void CountWin();
// Three cars, or none: where it isn't time, or there are too few coins or too many cars. Then the wins count from 0 again.
std::vector<CarUpsellDataToShow> SelectCars(int coins);
// All cars may be shown again: the catalogue was read, or one of the three was bought.
void BeginAnew();

}
