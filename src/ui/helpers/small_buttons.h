// Small things that buttons do, or that show themselves once.
#pragma once

#include "engine/core/object.h"
#include "engine/ui/group.h"
#include "framework/buttons/on_button_click.h"

// A badge "new", until the player has looked.
class NewIconBlip : public Component
{
    COMPONENT(NewIconBlip)

public:
    std::string Key; // stored once the badge is gone
    int tapcounter = 1;

    void UpdateBlip();

private:
    void OnEnable() override;
};

// Shows the achievements, after a sign-in where that is needed.
class OnButtonClickGameCenter : public OnButtonClick
{
    COMPONENT(OnButtonClickGameCenter)
    void OnClick() override;
};

class OnButtonClickLoadSceneAdditive : public OnButtonClick
{
    COMPONENT(OnButtonClickLoadSceneAdditive)

public:
    std::string SceneName;

private:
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

// For the first look at a screen after the installation.
class EnableDisableObjectsFTUE : public Component
{
    COMPONENT(EnableDisableObjectsFTUE)

public:
    std::string FTUEKey;
    std::vector<Ref<Object>> ObjectsToEnable, ObjectsToDisable;

private:
    void OnEnable() override;
};

// Shows its object for a moment.
class TickmarkScript : public Component
{
    COMPONENT(TickmarkScript)

public:
    void showTickMark();
    void Hide() { Owner().SetActive(false); }
};
