// Beside the speedometer: the limit that holds where the car is, for who has missed the sign at the roadside. The speedometer's ring turns
// red before the instructor has to say something.
#pragma once

#include "engine/ui/group.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

class LimitSign : public Component
{
    COMPONENT(LimitSign)

public:
    Ref<Text> number;
    Ref<Image> speedRing;
    Color tooFast;

private:
    void OnCreate() override;
    void OnFrame() override;

    Color usual;
    int limit = 0;     // that is shown; 0: none
    float changed = 0; // seconds for which another one has held
};
