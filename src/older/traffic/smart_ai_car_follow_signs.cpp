/*
 * Holds cars that enter its zone along the right axis and obey signals, and lets them go when it
 * is told to or switched off. Each hold is made in the name of this component, and the list of
 * stopped cars tells which ones to release.
 */
#include "older/traffic/smart_ai_car_follow_signs.h"

#include "engine/core/log.h"
#include "engine/physics/collider.h"

SCENE_FIELDS(SmartAICarFollowSigns)
SCENE_OPERATIONS(SmartAICarFollowSigns, StopAICar, StartAICar)

void SmartAICarFollowSigns::OnTriggerEnter(Collider& other)
{
    auto* car = other.Owner().GetInParents<SmartAICar>();
    if (!car) return;
    myTriggerCar = car;
    if (isCarEnteringFromRightSide() && car->followSignals) StopAICar();
}

bool SmartAICarFollowSigns::isCarEnteringFromRightSide() const
{
    // The dot product of two unit vectors is the cosine of their angle, so 0.8 admits about 37
    // degrees to either side.
    return myTriggerCar && glm::dot(myTriggerCar->Owner().Forward(), Owner().Right()) > 0.8f;
}

void SmartAICarFollowSigns::StopAICar()
{
    if (!myTriggerCar) return;
    myTriggerCar->Hold(*this);
    stopped.push_back(myTriggerCar);
    const Object* sign = Owner().Parent();
    log::Info("{}Car stopped by {}", myTriggerCar->Owner().name, sign ? sign->name : Owner().name);
}

void SmartAICarFollowSigns::StartAICar()
{
    const Object* sign = Owner().Parent();
    // The list is emptied before the loop, so a second call releases nobody twice.
    for (const Ref<SmartAICar>& car : std::exchange(stopped, {}))
    {
        if (!car) continue;
        car->Release(*this);
        if (car->isActive) log::Info("{}Car started by {}", car->Owner().name, sign ? sign->name : Owner().name);
    }
}
