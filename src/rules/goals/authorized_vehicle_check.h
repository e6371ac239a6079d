// Cars that may park elsewhere, such as the police, find their parking goal there: it moves as they drive into this zone.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"

class AuthorizedVehicle_Check : public Component
{
    COMPONENT(AuthorizedVehicle_Check)

public:
    Ref<Object> parkingSpot;
    Vector3 parkingSpotPosition{0}, parkingSpotRotation{0}; // in its parent; degrees

private:
    void OnTriggerEnter(Collider& other) override;
};
