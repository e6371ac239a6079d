// Puts the city of a plan into its scene: streets, ground and water, houses and all that stands beside the roads.
#pragma once

#include "city/city_map.h"
#include "engine/core/component.h"

namespace city
{

class City : public engine::Component
{
    COMPONENT(City)

public:
    engine::Ref<CityMap> map; // a plan: City/Town

private:
    void OnCreate() override;
    void OnDestroy() override;
    void ShowTiles(const std::vector<std::unique_ptr<engine::Model>>& tiles, const char* tag);

    std::vector<engine::Ref<engine::Material>> materials;
};

}
