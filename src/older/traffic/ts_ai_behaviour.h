// The zone of a simple car: it stands while another car is in there.
#pragma once

#include "traffic/cars/road_car.h"

class TSSimpleCar : public RoadCar
{
    COMPONENT(TSSimpleCar)
};

class TSAIBehaviour : public Component
{
    COMPONENT(TSAIBehaviour)

public:
    Ref<TSSimpleCar> tsaiCar; // the one that it stands on

private:
    void OnEnable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
};
