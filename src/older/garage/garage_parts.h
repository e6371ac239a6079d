// What older menus and cars have for the garage.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

class GarageButton : public Component
{
    COMPONENT(GarageButton)

public:
    void OpenGarage() const;
};

// On a car: brake calipers, say, that only the garage's camera comes near enough to see.
class DisableCaliberInGame : public Component
{
    COMPONENT(DisableCaliberInGame)

public:
    Ref<Object> CaliberObject;

private:
    void OnEnable() override;
};
