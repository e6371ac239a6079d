#include "core/state/settings.h"
#include "engine/core/component.h"

// For scenes in which a device is tilted: older versions kept fractions of a step.
class WholeSensitivity : public Component
{
    COMPONENT_AS(WholeSensitivity, "KRVGameConstants")

private:
    void OnStart() override { KRVGameConstants::tiltSensitivity() = KRVGameConstants::tiltSensitivity(); }
};
