// What lay on the road of an older free drive. It sinks from where it was put until it hangs over the ground, and is seen from
// then on. The StarPickup stands below it.
#pragma once

#include "freedrive/stars/star_spawner.h"

class StarObj : public Component
{
    COMPONENT(StarObj)

public:
    float starSpawnHeightFromGround = 1; // metres
    int moveSpeed = 1;                   // metres per second
    Ref<Object> myStar;                  // what is seen of it

    void DestroyThisStar();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFixedStep() override;

    Ref<StarPickup> pickup;
};
