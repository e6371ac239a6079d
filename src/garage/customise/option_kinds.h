// What can be changed on a car, as one table of its kinds.
#pragma once

#include "garage/catalogue/car_record.h"

#include <array>

struct OptionKind
{
    CustomiseOptions kind;
    std::string_view word;               // "decal"
    std::string_view choice;             // with the car's id before it, the key of the chosen option
    int atFirst;                         // a car has one of its colours from the start, and none of the rest
    const char *video, *videoAtLevelEnd; // where its videos are asked for

    // Of KRVGameConstants::customisedCar.
    engine::Stored<bool> (*isOffered)();
    engine::Stored<int> (*unlocked)();
    int& applied; // for statistics; from 1, 0: none

    std::string Name() const;      // "decals"
    std::string FirstName() const; // the same, in statistics of the first offers after a drive: "color", "neonlight"
    std::string OfferName() const; // and of all such offers: "spoiler", "neonlight"
};

extern const std::array<OptionKind, 5> OptionKinds; // in the order of their tabs
const OptionKind& KindOf(CustomiseOptions kind);
