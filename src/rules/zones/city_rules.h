// Makes the signs and traffic lights of the city count: puts the zones of a rule where its sign stands. So the driver is judged
// by what stands there to be seen, in every level that has the city, and by nothing else.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

#include <map>

// Stands below the city's object.
class CityRules : public Component
{
    COMPONENT(CityRules)

public:
    Ref<Object> signal;                       // for traffic lights
    std::map<std::string, Ref<Object>> signs; // by the sign's picture, without the number on it

private:
    void OnCreate() override;
    void Place(const Object& thing, const Object& rule);
};
