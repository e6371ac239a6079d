#include "vehicle/cameras/car_showcase.h"

#include "vehicle/cameras/car_bounds.h"
#include "vehicle/characters/vehicle_character_settings.h"
#include "vehicle/looks/cars.h"

static std::vector<CarShowcase*> open;

std::vector<CarShowcase*> CarShowcase::All() { return open; }

void CarShowcase::OnCreate()
{
    open.push_back(this);
    std::ranges::stable_sort(open, {}, &CarShowcase::place);
}

void CarShowcase::OnDestroy() { std::erase(open, this); }

Bounds CarShowcase::GetCurrentCarBounds() const
{
    const auto newest = VehicleCharacterSettings::Instance();
    const Object* car = CurrentCar() ? CurrentCar() : newest ? &newest->Owner() : nullptr;
    return BodyBounds(car ? car->GetInChildren<Cars>() : nullptr);
}

float CarShowcase::GetCurrentVehicleAspect() const
{
    const Bounds body = GetCurrentCarBounds();
    return body.extents.z / body.extents.y;
}
