// While it is on, private cars of the city's traffic keep out of a lane of an avenue. It begins at its object, and is as many metres long
// as that is scaled ahead.
#pragma once

#include "engine/core/component.h"
#include "traffic/driving/drivers.h"

class BusLane : public engine::Component
{
    COMPONENT(BusLane)

public:
    static std::vector<traffic::ReservedLane> All();

private:
    void OnEnable() override { all.emplace_back(this); }
    void OnDisable() override { std::erase(all, this); }
    void FindPlace();

    static inline std::vector<BusLane*> all;
    std::optional<traffic::ReservedLane> place; // once the drivers have asked for it
};
