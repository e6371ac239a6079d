#include "garage/catalogue/car_data.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include <nlohmann/json.hpp>

SCENE_FIELDS(CarData, version, txtCD)
SCENE_NEEDS(CarData, txtCD)

namespace
{
void Sort(CarList& cars)
{
    std::ranges::stable_sort(cars, {},
                             [](const auto& car) { return std::pair(car->CarCategory, car->CarNumbInGarage); });
}
}

void CarData::OnLoaded()
{
    if (!txtCD) return;
    try
    {
        LoadValues(Json::parse(txtCD->text));
    }
    catch (const std::exception& error)
    {
        log::Error("{}: {}", txtCD->path, error.what());
    }
}

void CarData::LoadValues(const Json& data)
{
    CarList cars;
    for (const Json& car : data.at("Cardata").get_ref<const Json::array_t&>())
        cars.push_back(std::make_shared<DynamicCarProperties>(car));
    Sort(cars);
    cardata = std::move(cars);
    carDynamicData = data;
}

void CarData::UpdateValues()
{
    UpdatePricingData();
    Json cars = Json::array();
    for (const auto& car : cardata) cars.push_back(car->Serialize());
    carDynamicData = {{"Cardata", cars}, {"Version", std::nearbyint(version * 10.0) / 10}, {"Name", "YVB"}};
    Sort(cardata);
}

void CarData::UpdatePricingData()
{
    for (const auto& car : cardata) car->FillMissingPrices();
}

int CarData::GetVehicleIndexinCategory(const std::string& carName) const
{
    const DynamicCarProperties* previous = nullptr;
    int index = 0;
    for (const auto& car : cardata)
    {
        index = previous && previous->CarCategory == car->CarCategory ? index + 1 : 1;
        if (car->CarName == carName) return index;
        previous = car.get();
    }
    return 0;
}
