// What the instructor tells of a mistake: its sign, and what to do instead.
#pragma once

#include "engine/ui/sprite.h"
#include "rules/zones/judge.h"

struct Advice
{
    explicit Advice(const judge::Deed& deed);

    Ref<engine::Sprite> sign;
    bool isIcon;              // in place of a sign, and without colors of its own
    std::string text, inFull; // the latter begins with what was wrong
};
