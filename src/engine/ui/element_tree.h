// A canvas flattened for the frame: all active elements, parents before children, in the order of
// drawing.
#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/fit_content.h"
#include "engine/ui/graphic.h"
#include "engine/ui/group.h"
#include "engine/ui/layout.h"
#include "engine/ui/mask.h"

#include <vector>

namespace engine
{

struct Element
{
    Object* object;
    int parent;         // -1 for the canvas
    Box* box = nullptr; // none: it shares its parent's
    Group* group = nullptr;
    Mask* mask = nullptr;
    Control* control = nullptr;
    Layout* layout = nullptr;
    FitContent* fit = nullptr;
    std::vector<Graphic*> graphics;
    std::vector<DrawEffect*> effects;

    Rect area;             // in its own space
    bool isTurned = false; // what lies in it is placed from the right
    // What the groups above it add up to.
    float opacity = 1;
    bool interactable = true, blocksPointer = true;
};

// Elements stay good until the next hook runs: it may destroy any of them.
std::vector<Element> GatherElements(Canvas& canvas);

// Gives every box its place, with what the layouts want.
void LayOut(std::vector<Element>& elements);

}
