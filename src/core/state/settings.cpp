#include "core/state/settings.h"

#include "core/state/cars.h"
#include "engine/core/component.h"

namespace KRVGameConstants
{

Stored<int, float> tiltSensitivity() { return {"sensitivity" + CurrentCar.Get(), 5, Saves::Later}; }

// For scenes in which a device is tilted: older versions kept fractions of a step.
class WholeSensitivity : public Component
{
    COMPONENT_AS(WholeSensitivity, "KRVGameConstants")

private:
    void OnStart() override { tiltSensitivity() = tiltSensitivity(); }
};

}
