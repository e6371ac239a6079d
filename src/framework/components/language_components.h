// Components for the choice of a language.
#pragma once

#include "framework/buttons/on_button_click.h"
#include "framework/utilities/enable_disable_game_object.h"

#include <string>

namespace framework
{

// Met while the game speaks this language.
class EnableIfLanguage : public EnableDisableGameObject
{
    COMPONENT(EnableIfLanguage)

public:
    std::string Language;

private:
    bool IsConditionMet() override;
};

// Met where there is something to choose from.
class EnableIfMultipleLanguages : public EnableDisableGameObject
{
    COMPONENT(EnableIfMultipleLanguages)

    bool IsConditionMet() override;
};

class OnButtonClickSetLanguage : public OnButtonClick
{
    COMPONENT(OnButtonClickSetLanguage)

public:
    std::string Language;

private:
    void OnClick() override;
};

}
