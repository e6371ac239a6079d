// The driver's mirror: shows what is behind the car in the view from inside. Stands beside MyCarCamera.
#pragma once

#include "engine/core/component.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/texture.h"
#include "engine/ui/sprite.h"

class Cars;

class RearViewMirror : public Component
{
    COMPONENT(RearViewMirror)

public:
    // A template: "Eye" is the camera, which looks out of the back; "Housing/Glass" shows its picture, and "Left" and "Right" a side of
    // it each, on the mirrors of the front doors. In an upright window the housing hangs from its "Arm".
    Ref<Object> RearviewCam;
    Vector3 RearCamOffset{0}; // from the car's interiorPoint2, metres; for cars without a mirror of their own

private:
    void OnStart() override;
    void OnFrame() override;
    Vector3 PlaceInside(const Cars& car) const;
    void HangAsMade(Object& housing) const;
    void HangBeforeEyes(Object& housing) const;
    void CoverGlass(const char* name, float side, const Cars& car) const;

    Ref<Object> mirror;
    Ref<Object> eyes; // the driver's
    std::unique_ptr<RenderTexture> picture;
    std::unique_ptr<Sprite> sprite;
};
