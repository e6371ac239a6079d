// Looks at the world from its object, along its forward axis.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/core/math.h"

#include <map>
#include <string>

namespace engine
{

class RenderTexture;

class Camera : public Component
{
    COMPONENT(Camera)

public:
    enum class Clear { Sky, Color, Depth, Nothing };

    Clear clear = Clear::Sky;
    Color background{0.2f, 0.3f, 0.4f, 1};
    float depth = 0;        // cameras are drawn from the lowest to the highest
    float fieldOfView = 60; // degrees, upright
    bool orthographic = false;
    float size = 5; // half the height of an orthographic picture, metres
    float nearDistance = 0.3f, farDistance = 1000;
    Rect view{0, 0, 1, 1}; // its part of the picture
    LayerMask layers;
    std::map<std::string, float> layerDistances; // nearer limits for some layers
    float layerDistanceScale = 1;                // of all of them; below 1 for weak devices
    Ref<RenderTexture> target;                   // none: the screen
    bool mirrored = false;                       // left and right are exchanged, as in a mirror, in the whole picture
    int quality = 8; // for a mirror or a map that needs less than the rest: the best tier (6, 7 or 8) of its picture

    // The one tagged "MainCamera" that runs, or is about to with its scene; none without such.
    static Camera* Main();

    // Its part of the picture, in pixels.
    Rect PixelView() const;
    float Aspect() const; // width / height
    Matrix4 ViewMatrix() const;
    Matrix4 ProjectionMatrix() const;
    // Screen points are in pixels from the lower left corner; z is the distance from the camera.
    Vector3 ScreenToWorld(Vector3 point) const;
    Vector3 WorldToScreen(Vector3 point) const;
    Ray ScreenRay(Vector2 point) const;
    // Whether the box is in view, whatever stands before it.
    bool Sees(const Bounds& box) const;

private:
    float Side() const { return mirrored ? -1.0f : 1.0f; } // of the screen on which its right is
    void OnEnable() override;
    void OnDisable() override;
};

}
