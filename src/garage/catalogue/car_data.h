// A catalogue of cars: the one that ships, Garage/CarData, or one from outside.
#pragma once

#include "engine/core/assets.h"
#include "garage/catalogue/car_record.h"

#include <memory>
#include <nlohmann/json_fwd.hpp>

// A car's record lives as long as it is held, also when another catalogue has come.
using CarList = std::vector<std::shared_ptr<DynamicCarProperties>>;

class CarData : public DataAsset
{
    SCENE_CLASS(CarData)

public:
    float version = 1;
    CarList cardata;                                      // by category, then by number in the garage
    Ref<TextAsset> txtCD;                                 // the catalogue that ships, as JSON
    std::shared_ptr<const nlohmann::json> carDynamicData; // the catalogue as it was loaded, or rebuilt

    // {"Cardata": [a car, ...], "Version": 1.0, "Name": "YVB"}. A car with a mistake is named and left out. Throws, and keeps
    // the cars it has, where there is no list or none of its cars can be read.
    void LoadValues(const nlohmann::json& data);
    // For authors: writes what the cars hold now back to carDynamicData.
    void UpdateValues();
    void UpdatePricingData();

    int GetVehicleIndexinCategory(const std::string& carName) const; // from 1; 0: there is no such car

private:
    void OnLoaded() override;
};
