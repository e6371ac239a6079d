// What a city is built from: templates, by the style of its quarters. An area of the plan names its style.
#pragma once

#include "engine/core/assets.h"
#include "engine/core/object.h"

#include <map>

namespace city
{

using Templates = std::vector<engine::Ref<engine::Object>>;

struct CityStyle
{
    Templates houses;     // along the streets, their fronts towards them
    float setback = 0;    // metres from the pavement to the fronts
    float gap = 0;        // metres between houses
    Templates garden;     // in front of the houses and between them
    Templates pavement;   // things that stand on pavements
    float apart = 30;     // metres between those
    bool isGreen = false; // so many gardens that birds are heard
};

class CityKit final : public engine::DataAsset
{
    SCENE_CLASS(CityKit)

public:
    std::map<std::string, CityStyle> styles;
    engine::Ref<engine::Object> lamp, parkLamp, sign, trafficLight, trafficLightArm, walkLight, parapet;
    engine::Ref<engine::Object> bridgeLeaves; // fill 16 m of a street, along z
    Templates parkedCars;
    Templates landmarks; // of the plan: named here, they are read ahead with the rest
};

}
