// The running level: there is one in each scene that is driven in, and none in menus.
#pragma once

#include "engine/core/event.h"
#include "framework/game/newest.h"
#include "vehicle/vehicle_control.h"

class GamePlayManager : public Newest<GamePlayManager>
{
    COMPONENT(GamePlayManager)

public:
    Ref<VehicleControl> myCar; // the player's

    static inline Event<> levelBegan;

private:
    void OnCreate() override;
};
