// On a house that looks along z: where people come out of it.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

namespace city
{

class FrontDoor : public engine::Component
{
    COMPONENT(FrontDoor)

public:
    float x = 0; // metres to the right of the middle of its front, for somebody who comes out

    static const std::vector<FrontDoor*>& All() { return all; }
    engine::Vector3 Threshold() const;

private:
    void OnCreate() override { all.push_back(this); }
    void OnDestroy() override { std::erase(all, this); }

    static inline std::vector<FrontDoor*> all;
};

}
