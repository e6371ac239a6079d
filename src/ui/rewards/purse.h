// What the player owns, on a screen that gives something. The purse grows in plain view: the prize flies into it, and
// its number counts up.
//
//     PayOut(prize);
//     purse->Await(prize);
//     ...
//     purse->Collect(prize.currency, *prizeIcon);
#pragma once

#include "economy/currency.h"
#include "engine/core/component.h"
#include "engine/ui/image.h"
#include "framework/item_display/rolling_number.h"

class Purse : public Component
{
    COMPONENT(Purse)

public:
    Ref<framework::RollingNumber> coins, blueprints, keys; // the amounts
    Ref<Image> flying;                                     // hidden; one of many icons that fly
    Event<> arrived;                                       // the first of them has

    void Await(const Amount& prize); // which is paid, and still to come
    void Collect(PriceOptions currency, const Object& from);
    void Update(); // at once, and without a show

private:
    void OnEnable() override { Update(); }
    void OnDisable() override;
    Ref<framework::RollingNumber> AmountOf(PriceOptions currency) const;
    Routine Fly(const Currency& currency, Vector2 from);
    Routine FlyOne(Object& icon, Vector2 from, Vector2 to);

    std::vector<Ref<Object>> icons; // on their way
};
