// Makes the signs and traffic lights of the city count: puts the zones of a rule where its sign stands. So the driver is judged
// by what stands there to be seen, in every level that has the city, and by nothing else.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "engine/render/running.h"
#include "framework/game/newest.h"

#include <map>
#include <vector>

namespace city
{
struct LanePlace;
}

// Stands below the city's object.
class CityRules : public Component
{
    COMPONENT(CityRules)

public:
    Ref<Object> signal;                       // for traffic lights
    std::map<std::string, Ref<Object>> signs; // by the sign's picture

    // From there on another limit holds: the city's signs that would contradict it come behind its end.
    void MakeWayForLimit(const city::LanePlace& from, float length);

private:
    void OnCreate() override;
    void Place(Object& thing, const Object& rule);

    std::vector<Ref<Object>> limits; // their signs; SpeedAllAlong judges them
};

// Where a situation has put up a limit of its own; looks along the road.
class OwnLimit : public framework::Newest<OwnLimit>
{
    COMPONENT(OwnLimit)

public:
    float length = 75; // metres for which it holds
    int limit = 0;     // on its sign, where no SpeedJudge stands behind that; 0: none

    static int Here(const Object& car); // 0: none

private:
    void OnCreate() override;
    void OnEnable() override { engine::Running<OwnLimit>::Add(*this); }
    void OnDisable() override { engine::Running<OwnLimit>::Remove(*this); }
    bool HoldsFor(const Object& car) const;
};
