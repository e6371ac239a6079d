// Something in the street that is no car: a rock, a train, a barrier. While the component is on, the city's drivers stop for it,
// and go round it where they may. It is as large as its BoxCollider. A car is none while one of them drives it.
//
//     { "name": "Rock", "position": [198, 0, 40],
//       "components": [{"type": "BoxCollider", "size": [2, 2, 2]}, {"type": "RoadObstacle"}] }
#pragma once

#include "engine/core/component.h"
#include "traffic/driving/drivers.h"

class RoadObstacle : public engine::Component
{
    COMPONENT(RoadObstacle)

public:
    bool canBePassed = true; // else they wait until it has gone

private:
    friend class CityDrivers;
    void OnEnable() override;
    void OnDisable() override;
    traffic::Guest AsGuest(); // once in each step of the drivers

    engine::Vector3 last{0};
};
