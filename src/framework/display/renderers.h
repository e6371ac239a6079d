// What is drawn before what, and whether a camera sees it.
#pragma once

#include "engine/core/component.h"
#include "engine/render/camera.h"

#include <string>

namespace framework
{

// Puts the MeshRenderer or the SpriteRenderer of its object into a layer of what is transparent: "Background", "Default" or
// "Foreground", whatever their distances.
class SetSortingLayer : public Component
{
    COMPONENT(SetSortingLayer)

public:
    std::string SortingLayerName = "Foreground";
    int SortingOrder = 0; // within the layer: higher ones lie on top

private:
    void OnStart() override;
};

namespace RendererExtensions
{

bool IsVisibleFrom(const Bounds& bounds, const Camera& camera);
template <class T>
bool IsVisibleFrom(const T& renderer, const Camera& camera)
{
    return IsVisibleFrom(renderer.WorldBounds(), camera);
}

}

}
