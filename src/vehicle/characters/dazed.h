// Somebody whom the player's car has hit: stumbles aside, sits down and shakes a head, until the drive goes on.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"

class Dazed : public Component
{
    COMPONENT(Dazed)

public:
    // In the victim's place, who is hidden. Nobody, where it was no person.
    static void SitDown(const Object& victim, const Object& car);

private:
    void OnFrame() override;

    Vector3 from{0}, to{0};
    float time = 0;       // seconds
    bool wasLost = false; // the drive
};
