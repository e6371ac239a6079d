#include "garage/catalogue/packaged_car.h"

#include "core/state/cars.h"
#include "framework/localisation/global_localisation.h"
#include "garage/catalogue/car_dynamic_data.h"

using namespace KRVGameConstants;

const Object* PackagedCar(const std::string& id)
{
    return resources::Load<Object>(CarDynamicData::LocalResourcePath + id);
}

CarAtHand AtHand(const std::string& wanted)
{
    if (PackagedCar(wanted)) return {wanted, ""};
    const auto record = CarDynamicData::Find(wanted);
    if (!record) return {DefaultCar, ""};
    const auto& sameKind = CarDynamicData::Instance()->SortedCategoryCars[static_cast<size_t>(record->CarCategory)];
    const auto isHere = [](const auto& car) { return PackagedCar(car->CarName) != nullptr; };
    const auto found = std::ranges::find_if(sameKind.SortedCarsList, isHere);
    const std::string other = found == sameKind.SortedCarsList.end() ? DefaultCar : (*found)->CarName;
    const auto name = [](const std::string& car) { return GlobalLocalisation::GetTextOrKey(car); };
    return {other, GlobalLocalisation::FormatText("CarAway.StandIn", {name(wanted), name(other)})};
}

const Object& PlayersCar()
{
    const auto* cars = CarDynamicData::Instance().Get();
    if (cars && !cars->SortedDynamicCars.empty() && !CarDynamicData::Find(CurrentCar)) CurrentCar = DefaultCar;
    return *PackagedCar(AtHand(CurrentCar).id);
}
