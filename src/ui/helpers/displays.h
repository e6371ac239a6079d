// Small things that show a value, turn, or go.
#pragma once

#include "engine/physics/collider.h"
#include "engine/ui/image.h"

// A thing on the road that a car has run into is seen no more.
class DisableOnTOuch : public Component
{
    COMPONENT(DisableOnTOuch)
    void OnTriggerEnter(Collider& other) override;
};

class RotateObject : public Component
{
    COMPONENT(RotateObject)

public:
    float spinSpeed = 30; // degrees a second, about z

private:
    void OnFrame() override;
};

// A value as a row of bars, stars or lamps: by two pictures, or where these are missing by what is last below each of them.
class BarPanel : public Component
{
    COMPONENT(BarPanel)

public:
    Ref<Object> BarsPanel; // with the images
    std::vector<Ref<Image>> Bars;
    Ref<Sprite> BarOn, BarOff;

    void SetBars(int value); // one that is larger than the row changes nothing

private:
    void OnCreate() override;
};
