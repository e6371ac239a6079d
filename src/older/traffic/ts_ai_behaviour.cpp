/*
 * Holds the simple car above the zone for a collider whose tag contains "Car", and releases it
 * when that collider leaves.
 */
#include "older/traffic/ts_ai_behaviour.h"

#include "engine/physics/collider.h"

SCENE_FIELDS(TSSimpleCar)
SCENE_FIELDS(TSAIBehaviour)

void TSAIBehaviour::OnEnable() { tsaiCar = Owner().GetInParents<TSSimpleCar>(); }

void TSAIBehaviour::OnTriggerEnter(Collider& other)
{
    if (tsaiCar && other.Owner().tag.find("Car") != std::string::npos) tsaiCar->Hold(other);
}

void TSAIBehaviour::OnTriggerExit(Collider& other)
{
    if (tsaiCar) tsaiCar->Release(other);
}
