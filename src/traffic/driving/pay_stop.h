// While it is on, each of the city's cars halts there for a moment, as at a toll booth. Stands where the middle of the car is then.
#pragma once

#include "city/road_graph.h"
#include "engine/core/component.h"

class PayStop : public engine::Component
{
    COMPONENT(PayStop)

public:
    static std::vector<city::LanePlace> All();

private:
    void OnEnable() override { all.emplace_back(this); }
    void OnDisable() override { std::erase(all, this); }

    static inline std::vector<PayStop*> all;
};
