// News that can wait until it covers nothing: it is shown before a drive begins or in the menu, and then goes.
#pragma once

#include "framework/game/newest.h"

class QuietNews : public Oldest<QuietNews>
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
