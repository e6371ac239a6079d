// An orbit camera, which the player turns around what it follows. It keeps its distance, the length of the offset.
#pragma once

#include "engine/cameras/virtual_camera.h"

#include <functional>
#include <string_view>

namespace engine
{

class FreeLookCamera : public VirtualCamera
{
    COMPONENT(FreeLookCamera)

public:
    float pitch = 15; // degrees above the horizon
    float minPitch = 2, maxPitch = 60;
    float speed = 4; // degrees for one unit of the axes

    // Where all of them take "Mouse X" and "Mouse Y" from; the pointer's axes at first.
    static std::function<float(std::string_view axis)> readAxis;

private:
    void OnFrame() override;
    Vector3 Arm() const override;
};

}
