#include "play/hud/cars_on_map.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "guidance/minimap/map_view.h"
#include "traffic/driving/city_drivers.h"

SCENE_FIELDS(CarsOnMap)

void CarsOnMap::OnLateFrame()
{
    constexpr float Pause = 0.1f; // seconds: on the map they hardly move in that time
    wait -= time::Delta();
    if (wait > 0) return;
    wait = Pause;
    auto* map = Get<MapView>();
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    if (!map) return;
    map->cars.clear();
    for (int i = 0; drivers && i < std::ssize(drivers->cars); ++i)
    {
        if (drivers->cars[i].lane == city::None) continue;
        const auto [place, rotation, steer] = drivers->PlaceOf(i);
        if (glm::distance(city::Flat(place), map->middle) < map->across)
            map->cars.push_back({place, rotation * Forward});
    }
}
