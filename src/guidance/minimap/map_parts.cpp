#include "guidance/minimap/map_parts.h"

#include "engine/core/field_types.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/driving/my_car_control.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(DashboardMap, map)
SCENE_NEEDS(DashboardMap, map)
SCENE_FIELDS(YouAreHereRotation)

void DashboardMap::OnFrame()
{
    constexpr Vector3 FromDial{0.31f, 0.0499f, -0.0081f}; // metres, from the right one: all models have it there
    constexpr float Leans = 12;                           // degrees
    const auto rig = Cars::Instance();
    const auto views = MyCarCamera::Instance();
    const bool isInside = rig && rig->tacometer && views && views->CurrentCarView() == CarViews::INTERIOR;
    map->Owner().SetActive(isInside);
    if (!isInside) return;
    Object& car = rig->Owner();
    if (Owner().Parent() != &car)
    {
        Owner().SetParent(&car);
        Owner().SetPlace(car.ToWorld(car.ToLocal(rig->tacometer->Position()) + FromDial),
                         car.Rotation() * AngleAxis(Leans, Right));
    }
    map->Follow(car);
}

void YouAreHereRotation::OnCreate() { rotation = Owner().Rotation(); }
void YouAreHereRotation::OnLateFrame() { Owner().SetRotation(rotation); }
