// The way to the gifts, and the mark on it.
#pragma once

#include "engine/ui/image.h"
#include "framework/buttons/on_button_click.h"

class RewardButton : public OnButtonClick
{
    COMPONENT(RewardButton)

public:
    std::string SourceForGA = "home_screen"; // the screen that it stands on, for statistics

    void OpenRewardScreen() const;

private:
    void OnClick() override { OpenRewardScreen(); }
};

// Shows while something can be collected.
class FreeGiftBlip : public Component
{
    COMPONENT(FreeGiftBlip)

public:
    Ref<Object> blip;

private:
    virtual bool HasNews() const;
    void OnEnable() override;
    Routine Watch();
};
