#include "engine/render/atmosphere.h"

#include "engine/render/color_space.h"
#include "engine/render/light.h"

namespace engine
{

namespace
{
// The looks of a day, by the height of the sun: -1 below us, 0 at the horizon, 1 overhead. Night is complete about two and
// a half hours after sunset.
struct Mood
{
    float height;
    Vector3 key, above, below, zenith, horizon, glow, cloud, cloudShade;
    float stars, night;
};

constexpr int Moods = 6;
const Mood moods[Moods] = {
    // night
    {-0.52f,
     {0.10f, 0.14f, 0.25f},
     {0.050f, 0.068f, 0.130f},
     {0.032f, 0.032f, 0.048f},
     {0.005f, 0.009f, 0.027f},
     {0.034f, 0.042f, 0.082f},
     {0.03f, 0.03f, 0.05f},
     {0.040f, 0.046f, 0.076f},
     {0.014f, 0.018f, 0.036f},
     1,
     1},
    // the last light
    {-0.24f,
     {0.04f, 0.05f, 0.10f},
     {0.115f, 0.125f, 0.230f},
     {0.055f, 0.048f, 0.060f},
     {0.018f, 0.036f, 0.110f},
     {0.24f, 0.15f, 0.17f},
     {0.50f, 0.19f, 0.09f},
     {0.26f, 0.14f, 0.15f},
     {0.05f, 0.05f, 0.10f},
     0.5f,
     1},
    // sunset
    {0.00f,
     {0.55f, 0.24f, 0.11f},
     {0.385f, 0.325f, 0.410f},
     {0.235f, 0.165f, 0.125f},
     {0.065f, 0.135f, 0.320f},
     {0.78f, 0.41f, 0.25f},
     {1.20f, 0.48f, 0.16f},
     {0.95f, 0.45f, 0.28f},
     {0.22f, 0.17f, 0.24f},
     0.05f,
     0.9f},
    // the golden hour
    {0.17f,
     {1.24f, 0.80f, 0.42f},
     {0.510f, 0.455f, 0.455f},
     {0.330f, 0.250f, 0.175f},
     {0.11f, 0.27f, 0.56f},
     {0.98f, 0.73f, 0.48f},
     {0.95f, 0.55f, 0.26f},
     {1.10f, 0.82f, 0.60f},
     {0.42f, 0.38f, 0.42f},
     0,
     0},
    // morning
    {0.45f,
     {1.16f, 0.99f, 0.77f},
     {0.375f, 0.405f, 0.480f},
     {0.230f, 0.205f, 0.170f},
     {0.09f, 0.28f, 0.66f},
     {0.62f, 0.76f, 0.88f},
     {0.50f, 0.40f, 0.27f},
     {1.12f, 1.06f, 0.98f},
     {0.55f, 0.60f, 0.70f},
     0,
     0},
    // noon
    {0.85f,
     {1.14f, 1.04f, 0.87f},
     {0.340f, 0.385f, 0.470f},
     {0.220f, 0.200f, 0.170f},
     {0.08f, 0.27f, 0.68f},
     {0.58f, 0.76f, 0.92f},
     {0.34f, 0.30f, 0.22f},
     {1.15f, 1.13f, 1.10f},
     {0.60f, 0.66f, 0.76f},
     0,
     0}};

Mood MoodAt(float height)
{
    int next = 1;
    while (next < Moods - 1 && moods[next].height < height) ++next;
    const Mood &a = moods[next - 1], &b = moods[next];
    const float t = InverseLerp(a.height, b.height, height);
    return {height,
            Lerp(a.key, b.key, t),
            Lerp(a.above, b.above, t),
            Lerp(a.below, b.below, t),
            Lerp(a.zenith, b.zenith, t),
            Lerp(a.horizon, b.horizon, t),
            Lerp(a.glow, b.glow, t),
            Lerp(a.cloud, b.cloud, t),
            Lerp(a.cloudShade, b.cloudShade, t),
            Lerp(a.stars, b.stars, t),
            Lerp(a.night, b.night, t)};
}

// People go to bed late in the evening, and few are up before dawn.
float AwakeAt(float hour)
{
    constexpr Vector2 Shares[] = {{0, 0.3f}, {1.5f, 0.08f}, {4.5f, 0.08f}, {7, 1}, {21, 1}, {24, 0.3f}}; // by the hour
    const float now = Repeat(hour, 24);
    const auto next = std::ranges::find_if(Shares + 1, std::end(Shares), [&](Vector2 one) { return one.x > now; });
    return Lerp(next[-1].y, next->y, InverseLerp(next[-1].x, next->x, now));
}

Vector3 Grey(Vector3 light) { return Vector3(glm::dot(light, Vector3(0.3f, 0.5f, 0.2f))); }
}

Atmosphere Atmosphere::Of(const Daylight* daylight)
{
    const float hour = daylight ? daylight->hour : 12;
    constexpr float Lean = 35; // degrees that the sun's way leans away from overhead
    const float turn = glm::radians((hour - 12) * 15);
    const Vector3 path(-std::sin(turn), std::cos(turn) * std::cos(glm::radians(Lean)),
                       -std::cos(turn) * std::sin(glm::radians(Lean)));

    Atmosphere air;
    air.sun = AngleAxis(daylight ? daylight->direction : 30, Up) * path;
    air.moon = -air.sun;
    const float height = air.sun.y;
    const Mood mood = MoodAt(height);
    air.night = mood.night;
    air.stars = mood.stars;
    air.awake = AwakeAt(hour);
    air.cloudiness = Clamp01(daylight ? daylight->cloudiness : 0.3f);

    // Sun and moon take turns: neither shines while it crosses the horizon.
    const bool isSun = height > -0.05f;
    const float strength = isSun ? InverseLerp(-0.05f, 0.08f, height) : InverseLerp(-0.24f, -0.4f, height);
    air.keyWay = isSun ? air.sun : air.moon;
    air.keyWay.y = std::max(air.keyWay.y, 0.09f); // no endless shadows
    air.keyWay = Normalized(air.keyWay);

    // Under a closed cover the sun is weaker and the sky grey.
    const float cover = InverseLerp(0.55f, 1, air.cloudiness);
    air.key = mood.key * strength * (1 - 0.8f * cover);
    air.above = Lerp(mood.above, Grey(mood.above) * 1.35f, cover);
    air.below = mood.below;
    air.zenith = Lerp(mood.zenith, Grey(mood.horizon) * 0.75f, cover);
    air.horizon = Lerp(mood.horizon, Grey(mood.horizon), cover * 0.8f);
    air.glow = mood.glow * (1 - 0.8f * cover);
    air.stars *= 1 - cover;
    air.cloud = mood.cloud;
    air.cloudShade = mood.cloudShade;

    if (daylight)
    {
        air.fog = daylight->fog;
        air.fogDistance = std::max(daylight->fogDistance, 1.0f);
        air.fogLight = ToLight(daylight->fogColor);
    }
    return air;
}

}
