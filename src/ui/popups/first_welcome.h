// Once a player has agreed to play, it welcomes a new one with all gifts, and leads on to the first lesson.
#pragma once

#include "engine/ui/text.h"
#include "framework/dialogs/dialog_instance.h"

class FTUEDownloadUIHandler : public Component
{
    COMPONENT(FTUEDownloadUIHandler)

public:
    Ref<Text> coinCountText, bpCountText, keysCountText;

    static bool ShowFTUE(); // false where there were no gifts

private:
    void LetsPlay(DialogInstance& dialog);
};
