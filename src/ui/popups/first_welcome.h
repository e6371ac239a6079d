// Welcomes a new player with all that he has been given, and leads him to his first lesson.
#pragma once

#include "engine/ui/text.h"
#include "framework/dialogs/dialog_instance.h"

class FTUEDownloadUIHandler : public Component
{
    COMPONENT(FTUEDownloadUIHandler)

public:
    Ref<Text> coinCountText, bpCountText, keysCountText;

    static bool ShowFTUE(); // false where he has been given nothing

private:
    void LetsPlay(DialogInstance& dialog);
};
