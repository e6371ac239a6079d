// A shelf of the garage, which a tap opens. They stand in the order in which the player walks past them.
#pragma once

#include "core/state/modes.h"
#include "engine/core/component.h"
#include "engine/core/object.h"

class CategoryButton : public Component
{
    COMPONENT(CategoryButton)

public:
    VehicleCategory CarCategory = VehicleCategory::Economy;
    Ref<Object> SelectedImage; // while it is the one that is open

    void SelectCategory();

private:
    void OnCreate() override;
    void Mark(VehicleCategory open);
};
