// News that can wait until it covers nothing: it is shown before a drive begins or in the menu, and then goes.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

class QuietNews : public Component
{
    COMPONENT(QuietNews)

public:
    Ref<Object> card;
    float duration = 4; // seconds

    static bool IsQuiet();

private:
    void OnFrame() override;

    float shown = 0; // seconds
};
