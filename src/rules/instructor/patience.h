// What a lesson teaches has to be done: its instructor forgives whoever breaks that rule once, and then ends the lesson. Other
// mistakes only cost stars. A situation comes once: whoever is forgiven there reads why, and drives up to it again.
#pragma once

#include "rules/zones/judge.h"

class Patience : public Component
{
    COMPONENT(Patience)

public:
    judge::Rule rule = judge::Rule::Any;
    Ref<Object> about; // the situation or the sign of the lesson: only what is broken there counts. None: everything
    int mistakes = 2;  // with so many the lesson is lost

    static inline bool isGone = false; // this is how the level was lost

private:
    void OnCreate() override;
    void Hear(judge::Rule broken, const Object* zone);

    void Explain(void (Patience::*then)());
    void TryAgain();
    void Lose();

    Ref<Object> spare; // the situation as it was
    int made = 0;
    size_t deed = 0; // the last one that it has counted
};
