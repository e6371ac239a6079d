// The driver's mirror: shows what is behind the car to the player who looks out from inside. Stands beside MyCarCamera.
#pragma once

#include "engine/core/component.h"
#include "engine/render/texture.h"
#include "engine/ui/sprite.h"

class RearViewMirror : public Component
{
    COMPONENT(RearViewMirror)

public:
    Ref<Object>
        RearviewCam; // a template: "Eye" is the camera, which looks out of the back; "Housing/Glass" shows its picture
    Vector3 RearCamOffset{0}; // from the car's interiorPoint2, metres; for cars that have no "Mirror"

private:
    void OnStart() override;
    void OnFrame() override;

    Ref<Object> mirror;
    std::unique_ptr<RenderTexture> picture;
    std::unique_ptr<Sprite> sprite;
};
