// What the screens after a drive offer for a car that is the player's: one kind of thing after the other, and of it the next
// option that is not owned.
#pragma once

#include "garage/customise/car_options.h"

struct LooksOffer
{
    CustomiseOptions kind;
    std::vector<int> order; // of all options: what suits the car best comes first
    int option;
};

// For a screen that opens; none where everything is owned.
std::optional<LooksOffer> NextLooks(const CarOptions& car);
