// The career goes on with one tap, in the lesson that is offered as the button comes.
#pragma once

#include "engine/ui/text.h"
#include "framework/buttons/on_button_click.h"
#include "framework/localisation/global_localisation.h"

class DriveOnButton : public OnButtonClick
{
    COMPONENT(DriveOnButton)

public:
    Ref<Text> label; // names the lesson

private:
    void OnStart() override;
    void OnClick() override;
    void Write();

    int lesson = 1;
};
