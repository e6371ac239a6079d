#include "garage/catalogue/car_data.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/net/untrusted_json.h"
#include <nlohmann/json.hpp>

SCENE_FIELDS(CarData, version, txtCD)
SCENE_NEEDS(CarData, txtCD)

namespace
{
void ReadCar(const Json& json, const std::string& place, CarList& cars)
{
    try
    {
        auto car = std::make_shared<DynamicCarProperties>(json);
        if (car->CarName.empty()) throw std::invalid_argument("it has no \"Name\"");
        if (std::ranges::count(cars, car->CarName, [](const auto& other) { return other->CarName; }))
            throw std::invalid_argument("there is another one with this name");
        for (const std::string& oddity : DynamicCarProperties::Oddities(json))
            log::Warning("{}, {}: {}", place, car->CarName, oddity);
        cars.push_back(std::move(car));
    }
    catch (const std::exception& error)
    {
        const std::string name = json.is_object() && json.contains("Name") ? json["Name"].dump() : "without a name";
        log::Error("{}, {}, is left out: {}", place, name, error.what());
    }
}

void Sort(CarList& cars)
{
    std::ranges::stable_sort(cars, {},
                             [](const auto& car) { return std::pair(car->CarCategory, car->CarNumbInGarage); });
}
}

void CarData::OnLoaded()
{
    if (!txtCD) return;
    std::string problem;
    try
    {
        const auto cars = net::ParseUntrustedJson(txtCD->text, &problem);
        cars ? LoadValues(*cars) : throw std::invalid_argument(problem);
    }
    catch (const std::exception& error)
    {
        log::Error("{}: {}", txtCD->path, error.what());
    }
}

void CarData::LoadValues(const Json& data)
{
    const auto list = data.is_object() ? data.find("Cardata") : data.end();
    if (list == data.end() || !list->is_array()) throw std::invalid_argument("expected {\"Cardata\": [a car, ...]}");
    const std::string file = txtCD ? txtCD->path : "the catalogue from outside";
    CarList cars;
    for (size_t i = 0; i < list->size(); ++i) ReadCar((*list)[i], fmt::format("{}: car {}", file, i + 1), cars);
    if (cars.empty()) throw std::invalid_argument("there is no car that can be read");
    Sort(cars);
    cardata = std::move(cars);
    carDynamicData = std::make_shared<Json>(data);
}

void CarData::UpdateValues()
{
    UpdatePricingData();
    Json cars = Json::array();
    for (const auto& car : cardata) cars.push_back(car->Serialize());
    carDynamicData = std::make_shared<Json>(
        Json{{"Cardata", cars}, {"Version", std::nearbyint(version * 10.0) / 10}, {"Name", "YVB"}});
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
