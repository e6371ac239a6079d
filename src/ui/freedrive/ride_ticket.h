// While a passenger is aboard: where to, and what the ride brings if the car takes no further dent.
#pragma once

#include "engine/ui/text.h"

class RideTicket : public Component
{
    COMPONENT(RideTicket)

public:
    Ref<Text> goal, fare;

private:
    void OnFrame() override;
};
