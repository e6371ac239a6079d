// Point lights and spotlights, and the daylight of an hour that lights everything else.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"

namespace engine
{

class Light : public Component
{
    COMPONENT(Light)

public:
    enum class Kind { Point, Spot, Headlamps }; // those shine wide and flat: their forward axis is the upper edge

    Kind kind = Kind::Point;
    Color color;
    float intensity = 1;
    float range = 10; // metres
    float angle = 60; // degrees, the whole cone of a spot, along the forward axis; how wide headlamps shine
    bool onlyAtNight = false;
    float halo = 0; // metres; the shine around the lamp itself
    float beam = 0; // 0..1, how well a spot's light can be seen in the air

    bool IsLit(bool night) const { return (!onlyAtNight || night) && range > 0; }

private:
    void OnEnable() override;
    void OnDisable() override;
};

// The sun and the moon, the sky, the haze. One for a scene; the newest counts.
class Daylight : public Component
{
    COMPONENT(Daylight)

public:
    float hour = 12;      // 0..24
    float direction = 30; // degrees that the sun's way is turned about the y axis
    float cloudiness = 0.3f;
    bool fog = true;
    Color fogColor{0, 0, 0, 0}; // with no opacity: the colour of the horizon
    float fogDistance = 600;    // metres to half the view

    void SetHour(float value) { hour = value; } // for scene data
    static Daylight* Current();
    static bool IsNight(); // lamps are lit

private:
    void OnEnable() override;
    void OnDisable() override;
};

// While one runs, roads and squares are wet. Stands on the rain, or on a hall whose floor is polished.
class WetGround : public Component
{
    COMPONENT(WetGround)

public:
    float wetness = 1;       // 0..1
    bool isPolished = false; // without puddles, and nothing drops on it

    static float Current(); // of the wettest; 0 without any
    static bool IsPolished();

private:
    void OnEnable() override;
    void OnDisable() override;
};

// While one runs, snow lies on all that looks up: lawns, roofs and trees, and a little on the streets. Stands on the snow that falls.
class SnowCover : public Component
{
    COMPONENT(SnowCover)

public:
    static bool IsThere();

private:
    void OnEnable() override;
    void OnDisable() override;
};

}
