// Shows the particles of its object on a canvas: confetti over a result, coins that fly. The emitter then counts in
// units of the canvas, its forward axis points up, and the y axis of its area goes into the screen.
#pragma once

#include "engine/ui/graphic.h"

namespace engine
{

class ParticleImage : public Graphic
{
    COMPONENT(ParticleImage)

public:
    ParticleImage() { catchesPointer = false; }

    void Draw(Painter& painter, const Rect& area) override;

protected:
    void OnCreate() override;
};

}
