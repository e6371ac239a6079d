// Choose which piece of its picture a surface shows, so that many surfaces can share one picture.
//
// Pieces are measured in whole pictures, from the lower left: { 0.5, 0, 0.5, 1 } is the right half.
#pragma once

#include "engine/core/component.h"
#include "engine/render/model.h"

#include <memory>

namespace framework
{

// Beside the renderer of a flat model that shows the whole picture.
class SetQuadUvs : public Component
{
    COMPONENT(SetQuadUvs)

public:
    Rect Uvs{0, 0, 1, 1};
    void SetUVs(Rect uvs);

private:
    void OnCreate() override { SetUVs(Uvs); }
};

// Beside the renderer of a box that stands around its origin. `y` is the upper edge of a piece here.
class SetCubeUvs : public Component
{
    COMPONENT(SetCubeUvs)

public:
    bool AllSameAsFront = false;
    Rect UvsFront, UvsBack, UvsLeft, UvsRight, UvsTop, UvsBottom;
    void SetUVs(); // after a change

private:
    void OnCreate() override;

    std::unique_ptr<Model> own; // others show the same model with other pieces
};

}
