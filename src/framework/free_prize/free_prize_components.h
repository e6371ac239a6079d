// What a screen shows of the free prize.
#pragma once

#include "engine/core/object.h"
#include "framework/buttons/on_button_click.h"
#include "framework/localisation/global_localisation.h"
#include "framework/utilities/run_on_state.h"

namespace framework
{

// One object for each state: the prize is due, the countdown runs, or the pause before it.
class EnableIfPrizeAvailable : public RunOnState
{
    COMPONENT(EnableIfPrizeAvailable)

public:
    EnableIfPrizeAvailable() { Run = RunType::Periodically; }
    Ref<Object> PrizeAvailableGameObject, PrizeCountdownGameObject, DelayGameObject;

private:
    void RunMethod() override;
};

// Writes the time that is left into the Text of its object.
class TimeToFreePrizeDisplay : public RunOnState
{
    COMPONENT(TimeToFreePrizeDisplay)

public:
    TimeToFreePrizeDisplay() { Run = RunType::Periodically; }

private:
    void OnCreate() override;
    void RunMethod() override;
};

class OnButtonClickShowFreePrizeDialog : public OnButtonClick
{
    COMPONENT(OnButtonClickShowFreePrizeDialog)

    void OnClick() override;
};

}
