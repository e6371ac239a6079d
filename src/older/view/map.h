// A map that a camera draws from above.
#pragma once

#include "engine/core/component.h"
#include "engine/core/ref.h"

// A camera that looks down on the player's car.
class Map : public Component
{
    COMPONENT(Map)

public:
    Ref<Object> playerMark, playerCam;

private:
    void OnStart() override;
    void OnFrame() override;

    Ref<Object> player;
};
