#include "vehicle/cameras/manual_free_look.h"

#include "engine/input/input.h"

void ManualFreeLook::OnStart()
{
    _freeCam = Get<FreeLookCamera>();
    FreeLookCamera::readAxis = [self = Ref(this)](std::string_view axis) {
        return self ? self->GetInputAxis(axis) : 0;
    };
}

void ManualFreeLook::OnDestroy() { FreeLookCamera::readAxis = input::Axis; }

void ManualFreeLook::OnFrame() { _freeLookActive = !input::Touches().empty() && _freeCam && _freeCam->IsEnabled(); }

float ManualFreeLook::GetInputAxis(std::string_view axisName) const
{
    return _freeLookActive ? input::Axis(axisName == "Mouse Y" ? "Mouse Y" : "Mouse X") : 0;
}
