// A card of the store: shows whether the player can have the thing right now, or how long that still takes.
#pragma once

#include "engine/ui/text.h"
#include "ui/rewards/reward_button.h"

class StoreOffer : public Component
{
    COMPONENT(StoreOffer)

public:
    enum class Kind { Gift, Crate, StarCrate, ScratchCard, FreeDrive, Keys, Blueprints };

    Kind kind = Kind::Gift;
    Ref<Object> now, later; // its buttons, one for each case
    Ref<Text> wait;         // on the second

    bool IsThere() const { return IsThere(kind); }
    static bool IsThere(Kind kind);

private:
    void OnEnable() override { OnFrame(); }
    void OnFrame() override;
};

// Shows while the store has something for nothing that the gifts' own screen has not.
class StoreBlip : public FreeGiftBlip
{
    COMPONENT(StoreBlip)
    bool HasNews() const override;
};
