// Small things that buttons do, or that show themselves once.
#pragma once

#include "engine/core/object.h"
#include "engine/ui/group.h"
#include "framework/buttons/on_button_click.h"

// Shows the achievements, after a sign-in where that is needed.
class OnButtonClickGameCenter : public OnButtonClick
{
    COMPONENT(OnButtonClickGameCenter)
    void OnClick() override;
};

class OnButtonClickPrivacyPolicy : public OnButtonClick
{
    COMPONENT(OnButtonClickPrivacyPolicy)
    void OnClick() override;
};

class OnButtonClickTermsOfService : public OnButtonClick
{
    COMPONENT(OnButtonClickTermsOfService)
    void OnClick() override;
};
