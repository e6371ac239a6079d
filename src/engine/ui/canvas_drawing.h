// Renders a canvas. While nothing of it changes, the triangles of the last frame do.
#pragma once

#include "engine/ui/element_tree.h"

namespace engine
{

void ShowCanvas(Canvas& canvas, const std::vector<Element>& elements);

}
