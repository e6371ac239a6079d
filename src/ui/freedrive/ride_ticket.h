// While a passenger is aboard: where to, and what the ride brings if the car takes no further dent. Each dent tells what it costs.
#pragma once

#include "engine/ui/text.h"
#include "framework/localisation/localise_components.h"

class RideTicket : public Component
{
    COMPONENT(RideTicket)

public:
    Ref<framework::LocaliseText> goal;
    Ref<Text> fare;

private:
    void OnFrame() override;

    int pays = 0; // coins; 0 without a passenger
};
