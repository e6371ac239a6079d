// The large map: a tap on one of its roads makes that the destination.
#pragma once

#include "engine/core/component.h"

class MinimapTapSurface : public Component
{
    COMPONENT(MinimapTapSurface)

private:
    void OnPointerClick(const Pointer& pointer) override;
};
