// The stars of the level just won land one after the other, and then comes whatever else there is to celebrate.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"

class LandingStars : public Component
{
    COMPONENT(LandingStars)

public:
    std::vector<Ref<Object>> stars; // switched on in this order, as many as were won
    float pause = 0.45f;            // seconds before each of them
    Event<> landed;                 // all of them

    // Lets all of them land at once; false where they have. No result can be left before it is there.
    static bool FinishAny();

private:
    void OnEnable() override;
    Routine Land();
    int Won() const;
    bool Finish();

    RoutineHandle landing;
};
