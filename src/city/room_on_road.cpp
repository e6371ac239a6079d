#include "city/room_on_road.h"

#include "city/city.h"
#include "engine/core/field_types.h"

SCENE_FIELDS(RoomOnRoad, radius)

void RoomOnRoad::OnCreate() { city::City::MakeRoom(Owner().Position(), radius); }
