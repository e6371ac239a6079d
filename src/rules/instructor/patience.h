// What a lesson teaches has to be done: its instructor forgives whoever breaks that rule once, and then ends the lesson. Other
// mistakes only cost stars.
#pragma once

#include "engine/core/component.h"

class Patience : public engine::Component
{
    COMPONENT(Patience)

public:
    // The class of the zones that judge it, such as OneWay: its stop lines, lanes and wrong ends of streets. Empty: all rules.
    std::string rule;
    int mistakes = 2; // with so many the lesson is lost

    static inline bool isGone = false; // this is how the level was lost

private:
    void OnCreate() override;
    void OnStart() override;

    int made = 0;
};
