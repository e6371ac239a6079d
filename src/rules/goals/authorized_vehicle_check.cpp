#include "rules/goals/authorized_vehicle_check.h"

#include "engine/core/field_types.h"
#include "rules/player_car.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(AuthorizedVehicle_Check, parkingSpot, parkingSpotPosition, parkingSpotRotation)
SCENE_NEEDS(AuthorizedVehicle_Check, parkingSpot)

void AuthorizedVehicle_Check::OnTriggerEnter(Collider& other)
{
    const Object* car = IsPlayerCar(other) ? PlayerCar() : nullptr;
    const auto* rig = car ? car->Get<Cars>() : nullptr;
    if (!rig || !rig->isAutorizedVehicle) return;
    parkingSpot->SetLocalPosition(parkingSpotPosition);
    parkingSpot->SetLocalAngles(parkingSpotRotation);
}
