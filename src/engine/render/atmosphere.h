// The light of an hour: where sun and moon stand, and the colours that they give to everything. Amounts of
// light; a white wall in the noon sun has about 1.
#pragma once

#include "engine/core/math.h"

namespace engine
{

class Daylight;

struct Atmosphere
{
    // None: noon under a clear sky.
    static Atmosphere Of(const Daylight* daylight);

    Vector3 sun, moon; // the ways to them
    float night = 0;   // 0: day, 1: lamps shine
    float stars = 0;
    float awake = 1; // share of the rooms whose lights aren't out for the night

    Vector3 key;          // the light that casts shadows: the sun's, later the moon's
    Vector3 keyWay;       // to where it comes from
    Vector3 above, below; // what comes from the whole sky, and back from the ground

    Vector3 zenith, horizon, glow; // the sky: high, low, and around the sun
    Vector3 cloud, cloudShade;
    float cloudiness = 0;

    bool fog = true;
    float fogDistance = 600;
    Vector4 fogLight; // w: how far it replaces the horizon's colour
};

}
