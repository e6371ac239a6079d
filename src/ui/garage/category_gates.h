// Turns the hall of the garage until the gate of the category that is shown stands behind the car: one sees the camera go around.
#pragma once

#include "engine/core/component.h"

#include <optional>
#include <vector>

class CategoryGates : public Component
{
    COMPONENT(CategoryGates)

public:
    std::vector<float> gates; // degrees to the right of the hall's front, in the order of VehicleCategory

private:
    void OnFrame() override;

    std::optional<float> turned; // degrees
};
