/*
 * Lists the fields of both containers that scenes can fill.
 */
#include "older/vehicle/cars_prefab_container.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(CarsPrefabContainer, allCars)
SCENE_FIELDS(CarsPrefabContainerBundle, lockedBuild, deleteData, allCars)
