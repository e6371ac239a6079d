// On a button of a result screen: plays the level again.
#pragma once

#include "framework/buttons/on_button_click.h"

class PlayAgain : public OnButtonClick
{
    COMPONENT(PlayAgain)

private:
    void OnClick() override;
};
