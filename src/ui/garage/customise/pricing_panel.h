// The bubble above an option that isn't the player's yet: a button for each way to pay for it.
#pragma once

#include "engine/ui/box.h"
#include "vehicle/looks/car_customisation.h"

class PricingPanel : public Component
{
    COMPONENT(PricingPanel)

public:
    Ref<Object> CoinButton, VideoAdsButton, KeysButton, BlueprintButton; // each has its text below it, as "Label"
    Ref<Box> DownArrow;                                                  // points at the option
    Ref<Object> driveNow; // a button in whose place it opens; none: above the option

    void SetupPricingPanel(CarCustomisation& car, CustomiseOptions kind, int option, const Box& button);
    void Hide() { Owner().SetActive(false); }

private:
    void OnEnable() override { MakeRoom(true); }
    void OnDisable() override { MakeRoom(false); }
    void MakeRoom(bool isOpen) const;
    void AlignPanel(const Box& button);
};
