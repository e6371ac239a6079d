// A mistake as the result tells it: once for each rule and sign, however often it was made.
#pragma once

#include "rules/zones/judge.h"

struct Mistake
{
    judge::Deed deed;
    int cost = 0; // of all times, in stars or in points of a race
};

// The one that tells of this deed, too.
Mistake& LineOf(std::vector<Mistake>& lines, const judge::Deed& deed);
