// Base of components that act when the button of their object is pressed.
//
//     class OnButtonClickSetLanguage : public OnButtonClick
//     {
//         COMPONENT(OnButtonClickSetLanguage)
//         void OnClick() override;
//     };
#pragma once

#include "engine/core/component.h"

namespace framework
{

class OnButtonClick : public Component
{
    COMPONENT(OnButtonClick)

protected:
    virtual void OnClick() = 0;
    void OnStart() override;
};

}
