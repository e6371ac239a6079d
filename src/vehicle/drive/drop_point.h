// Where the last passenger of a free drive got out. Passengers wait there again once the car has driven off: then the car
// calls Refresh.
#pragma once

#include "engine/core/component.h"

class DropPoint : public engine::Component
{
public:
    virtual void Refresh() = 0;

    static inline engine::Ref<DropPoint> last; // none, or the car has driven off
};
