// One option in a palette: how it looks, whether it is the player's, and what makes it worth having.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "vehicle/looks/car_customisation.h"

class CustomOptionButton : public Component
{
    COMPONENT(CustomOptionButton)

public:
    Ref<Image> swatch, picture; // of a plain colour, or of anything else
    Ref<Object> Selected, ownedPanel;
    Ref<Text> price;      // on a surface of its own; a lock where only ads bring it
    Ref<Object> tagImage; // the badge, with its text
    Ref<Text> tagText;

    void Show(const CarCustomisation& car, CustomiseOptions kind, int option, bool isWorn);
};
