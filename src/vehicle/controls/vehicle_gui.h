// Gauges for tuning a car: revolutions, speed, gear and the reserve of the power shift. Stands beside the
// VehicleControl.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "vehicle/driving/vehicle_control.h"

class VehicleGUI : public Component
{
    COMPONENT(VehicleGUI)

public:
    Ref<Image> tachometerNeedle, barShiftGUI;
    Ref<Text> speedText, GearText;

private:
    void OnFrame() override;
};
