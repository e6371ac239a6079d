// Billboards that components draw anew for each camera: particles, lines, trails.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/render/texture.h"

#include <span>
#include <vector>

namespace engine
{

class CameraView;
class Billboards;

class Effect : public Component
{
    COMPONENT(Effect)

public:
    Ref<Texture> texture;
    Color color;           // of all of it
    float brightness = 1;  // above 1 it glows
    bool additive = false; // additive blending: its light is added to what lies behind
    bool lit = false;      // takes the light of the hour, instead of showing its own colour
    float lift = 0;        // metres towards the camera, so that it lies on the ground and not in it
    int order = 0;         // higher ones lie on top, whatever their distance

    // What it takes up in the world; none while there is nothing to see.
    virtual std::optional<Bounds> Extent() const = 0;
    virtual void Draw(Billboards& billboards, const CameraView& view) const = 0;
    virtual Texture* Picture() const { return texture; }

protected:
    void OnEnable() override;
    void OnDisable() override;
};

// White, and fainter towards its edge.
Texture& SoftDot();

// Values that lie evenly spread over a length or a life; t runs from 0 to 1.
template <class T>
T Along(const std::vector<T>& values, float t, T none)
{
    if (values.empty()) return none;
    const float place = Clamp01(t) * static_cast<float>(values.size() - 1);
    const size_t before = static_cast<size_t>(place);
    return Lerp(values[before], values[std::min(before + 1, values.size() - 1)], place - static_cast<float>(before));
}

// A place on the middle of a ribbon. Its picture's upper edge points along it.
struct RibbonPoint
{
    Vector3 position;
    Vector3 facing; // the way that its side looks; none: to the camera
    float width;    // metres
    float along;    // in pictures
    Color color;
};
void DrawRibbon(Billboards& billboards, Vector3 eye, std::span<const RibbonPoint> points);

}
