#include "vehicle/cameras/manual_free_look.h"

#include "engine/core/field_types.h"
#include "engine/input/input.h"

SCENE_FIELDS(ManualFreeLook)

void ManualFreeLook::OnStart()
{
    _freeCam = Get<FreeLookCamera>();
    FreeLookCamera::readAxis = [](std::string_view axis) {
        const auto newest = Instance();
        return newest ? newest->GetInputAxis(axis) : input::Axis(axis);
    };
}

void ManualFreeLook::OnFrame() { _freeLookActive = !input::Touches().empty() && _freeCam && _freeCam->IsEnabled(); }

float ManualFreeLook::GetInputAxis(std::string_view axisName) const
{
    return _freeLookActive ? input::Axis(axisName == "Mouse Y" ? "Mouse Y" : "Mouse X") : 0;
}
