// Lets the player turn a FreeLookCamera by dragging, and only while it is shown. Stands on the camera's object.
#pragma once

#include "engine/cameras/free_look_camera.h"
#include "framework/game/newest.h"

class ManualFreeLook : public Newest<ManualFreeLook>
{
    COMPONENT(ManualFreeLook)

private:
    void OnStart() override;
    void OnFrame() override;

    float GetInputAxis(std::string_view axisName) const;

    bool _freeLookActive = false; // a finger or the mouse button is down
    Ref<FreeLookCamera> _freeCam;
};
