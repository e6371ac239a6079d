// On a tab of the older menu: the one that is open is higher than the others.
#pragma once

#include "engine/ui/box.h"

class MenuButtonAnimator : public Component
{
    COMPONENT(MenuButtonAnimator)

public:
    float height = 0, width = 0;                 // of the open one; its width stays as it is
    float OriginalHeight = 0, OriginalWidth = 0; // as it was made
    Ref<Box> rect;                               // none: its own

    void SetHeight() const;
    void Reset() const;

private:
    void OnCreate() override;
};
