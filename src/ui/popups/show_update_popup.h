// Tells once that there is a newer version of the game, and leads to its page. Stands beside a DialogInstance in the main menu.
#pragma once

#include "framework/dialogs/dialog_instance.h"
#include "framework/game/newest.h"

class ShowUpdatePopUp : public Newest<ShowUpdatePopUp>
{
    COMPONENT(ShowUpdatePopUp)

public:
    LocalisableText message;

    void ShowPopUp();

private:
    void OnStart() override;
    void Answered(DialogInstance& dialog);

    Ref<DialogInstance> popup;
};
