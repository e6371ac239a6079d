// Puts the city of a plan into its scene: streets, ground and water, houses and all that stands beside the roads. Its lights
// change as the road graph says. One that is there already stays, and a later one goes.
#pragma once

#include "city/city_kit.h"
#include "city/city_map.h"
#include "city/furnisher.h"
#include "city/lawns.h"
#include "city/traffic_light.h"
#include "engine/core/component.h"

namespace city
{

class City : public engine::Component
{
    COMPONENT(City)

public:
    engine::Ref<CityMap> map; // the plan: City/Town
    engine::Ref<CityKit> kit; // what it is built from; none: bare streets

    // Takes away the cars that are parked around a place, metres from their middles, since the player needs it.
    static void MakeRoom(Vector3 place, float radius);
    // A group of a junction's lights begins to show that now, and the others go along.
    static void ChangeLights(int junction, int group, Signal to);
    // They stay dark as long as the city is there, and a policeman directs the traffic at their times.
    static void PutOutLights(int junction);
    // Among gardens, in parks and fields; also where there is no city.
    static bool IsGreen(Vector3 place);
    // Squares, car parks and the ways into them: they belong to the city's ground, which carries the tag of lawns.
    static bool IsPaved(Vector3 place);
    // Whether what lies under a wheel is street or lawn, where a car has no business beside the road; not a car park, say.
    static bool IsForWalks(const engine::Object& ground, Vector3 place);
    // On the green between the kerb of a street and its pavement.
    static bool IsVerge(Vector3 place);
    // On or below the surface of a river, not on a bridge.
    static bool IsWater(Vector3 place);

private:
    std::function<void()> GetReady() override;
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;
    void ShowTiles(const std::vector<std::unique_ptr<engine::Model>>& tiles, const char* tag, bool castShadows);
    void Place(const Thing& thing, engine::Object& parent);
    void PlaceFoundation(const Thing& thing, engine::Object& parent);

    std::vector<engine::Ref<engine::Material>> materials;
    std::vector<engine::Ref<TSTrafficLight>> lights;
    std::vector<engine::Ref<engine::Object>> parkedCars;
    std::unique_ptr<engine::Model> foundation;
    Lawns lawns;
    std::unique_ptr<Furnisher> furnisher; // until all things stand

    static inline City* current = nullptr;
};

}
