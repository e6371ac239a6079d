// Where a free drive begins: at one of several places, each time at another. The very first one begins where the minimap is
// explained best.
#pragma once

#include "engine/core/component.h"

class AdjustPosition : public Component
{
    COMPONENT(AdjustPosition)

public:
    Ref<Object> SpawnPositions; // its children are the places
    Ref<Object> ftueTransform;  // the first one
    float posy = 0.15f;         // metres above them

    Object* GetRandomSpawnPoint() const; // none where there are no places

private:
    void OnCreate() override;
};
