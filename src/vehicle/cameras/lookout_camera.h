// A view of the car or out of it. While the car waits at a line where others go first, it steps back and up, or gets wider, so
// that cars which come are seen in time. The faster the car, the wider the view from behind, so that the street rushes past.
#pragma once

#include "city/road_graph.h"
#include "engine/cameras/virtual_camera.h"

class VehicleControl;

class LookoutCamera : public engine::VirtualCamera
{
    COMPONENT(LookoutCamera)

public:
    Vector3 lookout{0, 13, -24}; // from the car, metres, if it isn't as far away already
    float widest = 12;           // degrees that a fast drive adds to its field of view
    float widerAtLine = 0;       // and waiting at such a line

    // The lane whose line the car waits at, or creeps over, to let others go first; none anywhere else.
    static const city::Lane* LaneAtLine(const VehicleControl& car);

private:
    void OnFrame() override;
    Vector3 Arm() const override;
    void Widen(float speed);
    void Explain();

    float share = 0;             // of the way there
    float rush = 0, widened = 0; // degrees: with speed, and in all
};
