// Components for scenes that show what the framework does: a body that the arrow keys move, and coins to collect.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

namespace framework
{

// While a level runs.
class Movement : public Component
{
    COMPONENT(Movement)
    void OnFrame() override;
};

// As many as the level wants for its third star, anywhere in the picture.
class SpawnCoins : public Component
{
    COMPONENT(SpawnCoins)

public:
    Ref<Object> CoinsPrefab;

private:
    void OnStart() override;
};

}
