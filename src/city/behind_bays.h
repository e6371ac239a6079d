// Stands at the kerb, and behind the cars where they park there: a sign.
#pragma once

#include "engine/core/component.h"

class BehindBays : public engine::Component
{
    COMPONENT(BehindBays)
    void OnCreate() override;
};
