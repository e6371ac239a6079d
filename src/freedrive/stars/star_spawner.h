// Things to pick up on the road ahead of the player: stars that hold coins, and now and then a blueprint. None during
// a ride.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"

#include <array>

class StarSpawner : public Component
{
    COMPONENT(StarSpawner)

public:
    std::vector<Vector3> places; // on the road
    Ref<Object> starToSpawn, bluprintSpawn;

private:
    void OnStart() override;
    Routine Spawn();
    void SpawnRandomStar();
    std::vector<Vector3> PlacesAhead() const; // where nothing lies yet

    std::array<Ref<Object>, 3> spawnedStars; // a blueprint lies only in the second
};

// One of the stars. It pays as the player's car drives through it.
class StarPickup : public Component
{
    COMPONENT(StarPickup)

private:
    void OnStart() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;
};
