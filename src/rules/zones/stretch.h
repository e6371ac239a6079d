// How long a template's zones are.
#pragma once

#include "engine/core/component.h"
#include "engine/core/ref.h"

#include <vector>

// On the root of a rule that covers a piece of road: its zones are authored 1 m long.
class Stretch : public Component
{
    COMPONENT(Stretch)

public:
    float length = 20; // metres
    std::vector<Ref<Object>> zones;

private:
    void OnCreate() override;
};
