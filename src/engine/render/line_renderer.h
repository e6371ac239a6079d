// A line through points: a route on the road, a beam.
//
//     { "type": "LineRenderer", "points": [[0, 0, 0], [0, 0, 20]], "width": 1.5, "flat": true, "texture": "Effects/Arrow",
//       "pictureLength": 3, "speed": 2 }
#pragma once

#include "engine/render/effect.h"

namespace engine
{

class LineRenderer : public Effect
{
    COMPONENT(LineRenderer)

public:
    std::vector<Vector3> points; // in the world, metres
    bool local = false;          // they are in the object's own space instead
    float width = 0.2f;          // metres
    std::vector<float> widths;   // shares of it, spread over the line
    std::vector<Color> colors;   // spread over the line
    bool flat = false;           // lies on the ground; else it turns to the camera
    float pictureLength = 0;     // metres that the picture covers before it repeats; 0: once over the whole line
    float pictureStart = 0;      // metres of the picture that lie before the line begins
    float speed = 0;             // metres a second that the picture moves along the line

    std::optional<Bounds> Extent() const override;
    void Draw(Billboards& billboards, const CameraView& view) const override;
};

}
