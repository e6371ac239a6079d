// Beside a MainParker, where there is little room: touching anything there costs a star.
#pragma once

#include "framework/localisation/localisable.h"

class TightBay : public Component
{
    COMPONENT(TightBay)

public:
    LocalisableText touched = LocalisableText::CreateLocalised("Situation.Park.Broken");

private:
    void OnFrame() override;

    double heard = -1000; // the time of the last bump, as the car has it
};
