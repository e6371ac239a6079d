// Moves its object along the road, bends, hills and kerbs included: an Animator tells how far it is. It looks where it goes.
//
//     "Van/AlongRoad.at": [[0, [0, 0, 90]], [8, [0, 0, 0]]]       ninety metres towards the parent, in the parent's lane
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"

class AlongRoad : public engine::Component
{
    COMPONENT(AlongRoad)

public:
    // From the parent: metres to the right, above the ground, and ahead along the road. Without a city that is straight on.
    engine::Vector3 at{0};
    bool isBackwards = false; // it drives in reverse

private:
    void OnCreate() override { OnLateFrame(); }
    void OnLateFrame() override;
    engine::Vector3 Place() const;

    engine::Vector3 last{0};
    bool hasCome = false;
};
