/*
 * Keeps a camera above the player's car at the camera's own height, and lays the mark flat. The
 * car is looked up once at the start; without one, nothing moves.
 */
#include "older/view/map.h"

#include "engine/core/field_types.h"
#include "engine/core/object.h"
#include "vehicle/driving/my_car_control.h"

SCENE_FIELDS(Map, playerMark, playerCam)
SCENE_NEEDS(Map, playerMark, playerCam)

void Map::OnStart()
{
    if (const auto* car = FindComponent<MyCarControl>()) player = car->Owner();
}

void Map::OnFrame()
{
    if (!player) return;
    const Vector3 at = player->Position();
    playerCam->SetPosition({at.x, playerCam->Position().y, at.z});
    playerMark->SetAngles({90, playerMark->Angles().y, 0});
}
