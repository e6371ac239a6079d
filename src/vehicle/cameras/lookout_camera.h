// The view from behind the car. While the car waits at a line where others go first, it steps back and up, so that cars which
// come are seen in time. The faster the car, the wider the view, so that the street rushes past.
#pragma once

#include "engine/cameras/virtual_camera.h"

class LookoutCamera : public engine::VirtualCamera
{
    COMPONENT(LookoutCamera)

public:
    Vector3 lookout{0, 16.2f, -18.4f}; // from the car, metres, if it isn't as far away already
    float widest = 12;                 // degrees that a fast drive adds to its field of view

private:
    void OnFrame() override;
    Vector3 Arm() const override;
    bool IsAtLine() const;
    void WidenWithSpeed();

    float share = 0;   // of the way there
    float widened = 0; // degrees
};
