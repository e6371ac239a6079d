// What each quality tier of the device can afford.
#pragma once

namespace engine
{

struct QualityTier
{
    float scale;      // of the picture in which the world is drawn
    int samples;      // anti-aliasing while drawing
    bool smoothEdges; // anti-aliasing afterwards, in the finished picture
    int shadowSize;   // pixels along a side of each map
    int cascades;
    int shadowTaps;       // 1, 4 or 9, for soft edges
    float shadowDistance; // metres
    int lampsInACell;
    int bloomSteps;
    bool occlusion; // ambient: corners are darker
    bool mirrors;   // wet ground shows what stands around, not only the sky
    float detail;   // pixels; for levels of detail: what is smaller may be left out

    static const QualityTier& Of(int tier) { return Tiers[tier - 6]; }

private:
    static const QualityTier Tiers[3];
};

inline const QualityTier QualityTier::Tiers[3] = {{.scale = 0.72f,
                                                   .samples = 4,
                                                   .smoothEdges = true,
                                                   .shadowSize = 768,
                                                   .cascades = 1,
                                                   .shadowTaps = 1,
                                                   .shadowDistance = 38,
                                                   .lampsInACell = 6,
                                                   .bloomSteps = 3,
                                                   .occlusion = false,
                                                   .mirrors = false,
                                                   .detail = 1.2f},
                                                  {.scale = 1,
                                                   .samples = 1,
                                                   .smoothEdges = true,
                                                   .shadowSize = 1536,
                                                   .cascades = 2,
                                                   .shadowTaps = 4,
                                                   .shadowDistance = 110,
                                                   .lampsInACell = 10,
                                                   .bloomSteps = 5,
                                                   .occlusion = false,
                                                   .mirrors = true,
                                                   .detail = 1.2f},
                                                  {.scale = 1,
                                                   .samples = 4,
                                                   .smoothEdges = false,
                                                   .shadowSize = 2048,
                                                   .cascades = 3,
                                                   .shadowTaps = 9,
                                                   .shadowDistance = 220,
                                                   .lampsInACell = 20,
                                                   .bloomSteps = 6,
                                                   .occlusion = true,
                                                   .mirrors = true,
                                                   .detail = 1}};

}
