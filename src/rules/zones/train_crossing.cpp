#include "rules/zones/train_crossing.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(TrainSignal_Trigger, RedSignalObjects, GreenSignalObjects)
SCENE_OPERATIONS(TrainSignal_Trigger, RedSignalOn, GreenSignalOn, EnableObject, DisableObject)
SCENE_FIELDS(TrafficLightTrain, redSignal, greenSignal)

void TrainSignal_Trigger::RedSignalOn(int isOn)
{
    for (const auto& lamp : RedSignalObjects) lamp->SetActive(isOn == 1);
}

void TrainSignal_Trigger::GreenSignalOn(int isOn)
{
    for (const auto& lamp : GreenSignalObjects) lamp->SetActive(isOn == 1);
}

void TrainSignal_Trigger::EnableObject(Object* target)
{
    if (target) target->SetActive(true);
}

void TrainSignal_Trigger::DisableObject(Object* target)
{
    if (target) target->SetActive(false);
}
