// The arrows don't lead into the turn that a sign forbids. Beside the sign, and looks the way that cars drive.
#pragma once

#include "engine/core/component.h"
#include "engine/core/ref.h"

#include <vector>

class ForbiddenTurn : public Component
{
    COMPONENT(ForbiddenTurn)

public:
    Ref<Object> exit; // where the turn leaves the junction

    static std::vector<int> Ways(); // through junctions, that are forbidden now

private:
    void OnEnable() override;
    void OnDisable() override;

    static inline std::vector<Ref<ForbiddenTurn>> all;
};
