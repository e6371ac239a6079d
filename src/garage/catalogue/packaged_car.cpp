#include "garage/catalogue/packaged_car.h"

#include "core/state/cars.h"
#include "garage/catalogue/car_dynamic_data.h"

using namespace KRVGameConstants;

const Object* PackagedCar(const std::string& id)
{
    return resources::Load<Object>(CarDynamicData::LocalResourcePath + id);
}

const Object& PlayersCar()
{
    const auto* cars = CarDynamicData::Instance().Get();
    if (cars && !cars->SortedDynamicCars.empty() && !CarDynamicData::Find(CurrentCar)) CurrentCar = DefaultCar;
    const Object* own = PackagedCar(CurrentCar);
    return own ? *own : *PackagedCar(DefaultCar);
}
