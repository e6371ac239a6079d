// Takes an object away once nothing stands below it any more.
#pragma once

#include "engine/core/component.h"

namespace framework
{

class AutoDestructWhenNoChildren : public Component
{
    COMPONENT(AutoDestructWhenNoChildren)

public:
    bool OnlyDeactivate = false;

private:
    void OnFrame() override;
};

}
