// On the button of an amount: tells what the currency buys and where more of it comes from, and leads to the store.
#pragma once

#include "core/state/modes.h"
#include "framework/buttons/on_button_click.h"

class AboutCurrency : public OnButtonClick
{
    COMPONENT(AboutCurrency)

public:
    PriceOptions currency = PriceOptions::COINS;

private:
    void OnClick() override;
};

// On the driver's rank: what raises it, and what it is good for.
class AboutRank : public OnButtonClick
{
    COMPONENT(AboutRank)

private:
    void OnClick() override;
};
