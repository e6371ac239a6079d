// Blends the camera of its object between the virtual cameras of the loaded scenes.
#pragma once

#include "engine/cameras/virtual_camera.h"

#include <vector>

namespace engine
{

class Camera;

class CameraBrain : public Component
{
    COMPONENT(CameraBrain)

public:
    float blendTime = 1;    // seconds of real time from one view to the next
    float narrowest = 0.8f; // width / height: in a narrower window one sees more above and below, and as much beside

    // The one that the next picture is taken from, or glides towards.
    static VirtualCamera* Foremost();
    // The virtual camera that is shown, or that the picture glides towards.
    VirtualCamera* Shown() const;
    bool IsBlending() const { return shots.size() > 1; }
    // Whether the picture, or a part of the way to it, is this camera's.
    bool IsLive(const VirtualCamera& camera) const;

    // The step of a frame, after everything else has moved.
    void Update();

private:
    void OnEnable() override;
    void OnDisable() override;

    // Each glides in over those before it.
    struct Shot
    {
        Ref<VirtualCamera> camera;
        float duration, elapsed = 0; // seconds
        CameraPose last{};           // remains when the camera is gone
    };
    std::vector<Shot> shots;
};

}
