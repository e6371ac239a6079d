#include "engine/cameras/free_look_camera.h"

#include "engine/input/input.h"

namespace engine
{

SCENE_FIELDS(FreeLookCamera, pitch, minPitch, maxPitch, speed)

std::function<float(std::string_view)> FreeLookCamera::readAxis = input::Axis;

void FreeLookCamera::OnFrame()
{
    heading = Repeat(heading + readAxis("Mouse X") * speed, 360);
    pitch = Clamp(pitch - readAxis("Mouse Y") * speed, minPitch, maxPitch);
}

Vector3 FreeLookCamera::Arm() const { return FromEuler({pitch, heading, 0}) * Vector3(0, 0, -glm::length(offset)); }

}
