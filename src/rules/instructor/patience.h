// What a lesson teaches has to be done: its instructor forgives whoever breaks that rule once, and then ends the lesson. Other
// mistakes only cost stars.
#pragma once

#include "rules/zones/judge.h"

class Patience : public Component
{
    COMPONENT(Patience)

public:
    judge::Rule rule = judge::Rule::Any;
    int mistakes = 2; // with so many the lesson is lost

    static inline bool isGone = false; // this is how the level was lost

private:
    void OnCreate() override;
    void Hear(judge::Rule broken);

    int made = 0;
    size_t deed = 0; // the last one that it has counted
};
