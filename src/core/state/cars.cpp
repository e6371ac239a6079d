#include "core/state/cars.h"

#include "core/state/neighbours.h"
#include "core/state/remote_values.h"

namespace KRVGameConstants
{

void SetCurrentCarCategory(const std::string& category)
{
    Stored<std::string>{CurrentCarCategory.Key(), ""} = category;
    CarCategoryChanged(EnumHelper::ToEnum(category, VehicleCategory::Economy));
}

std::string GetCarCategoryForGarage()
{
    const auto category = neighbours.CategoryOfCar(CurrentCar);
    return category ? std::string(EnumName(*category)) : "";
}

void UnlockCar(const std::string& Name)
{
    const preferences::Together change;
    if (!IsCarUnlocked(Name)) TotalCarsUnlocked = TotalCarsUnlocked + 1;
    IsCarUnlocked(Name) = true;
    if (isUnlockingCarUnlockColors == 1) UnlockCarColors(Name);
}

void UnlockCarColors(const std::string& carName)
{
    if (carName == DefaultCar && isUnlockingCarUnlockColors == 0) return;
    for (int color = 1; color <= 3; ++color) IsColorUnlocked(carName, color) = true;
    preferences::Save();
}

int TotalOptionsUnlocked()
{
    return TotalNeonsUnlcoked() + TotalDecalsUnlcoked() + TotalRimUnlcoked() + TotalSpoilersUnlcoked();
}

std::string OpponentCar()
{
    const std::string car = OpponentCarPrefab ? neighbours.CarOfOpponent(*OpponentCarPrefab) : "";
    return car.empty() ? DefaultCar : car;
}

}
