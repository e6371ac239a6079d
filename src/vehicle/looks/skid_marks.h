// Rubber on the road wherever a tyre slides. Stands on the car's object or below it.
#pragma once

#include "engine/physics/wheel_collider.h"
#include "engine/render/trail_renderer.h"

#include <vector>

class SkidMarks : public Component
{
    COMPONENT(SkidMarks)

public:
    float markWidth = 0.2f;                 // metres
    float slip = 2.5f;                      // metres per second of sliding from which a tyre marks
    Ref<Object> mark;                       // a template with a TrailRenderer
    std::vector<Ref<WheelCollider>> wheels; // none: all of the car

private:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

    std::vector<Ref<TrailRenderer>> trails; // one for each wheel; they stay where the road is
    float darkest = 1;                      // opacity, as the template has it
};
