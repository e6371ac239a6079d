#include "vehicle/controls/vehicle_gui.h"

#include "engine/core/field_types.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(VehicleGUI, tachometerNeedle, barShiftGUI, speedText, GearText)
SCENE_NEEDS(VehicleGUI, tachometerNeedle, barShiftGUI, speedText, GearText)

void VehicleGUI::OnFrame()
{
    const VehicleControl& car = *Ref(Get<VehicleControl>());
    const bool moves = car.speed > 1;
    speedText->SetText(static_cast<int>(car.speed));
    GearText->SetText(!moves ? "N" : car.currentGear > 0 ? std::to_string(car.currentGear) : "R");
    GearText->color = !moves ? Color() : car.currentGear > 0 ? Color{0, 1, 0, 1} : Color{1, 0, 0, 1};
    const float angle = Clamp(car.motorRPM / 20 - 175, -180.0f, 90.0f); // the dial begins at the lower left
    tachometerNeedle->Owner().SetLocalAngles({0, 0, -angle});
    barShiftGUI->Owner().SetLocalScale({car.powerShift / 100, 1, 1});
}
