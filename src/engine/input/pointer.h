// One pointer, a finger or the mouse, as the interface tells it to the pointer hooks of its elements.
#pragma once

#include "engine/core/math.h"
#include "engine/core/ref.h"

namespace engine
{

class Object;

struct Pointer
{
    int finger = 0;
    Vector2 position; // pixels from the lower left corner of the screen
    Vector2 delta;    // since the last notice
    Vector2 pressPosition;
    Ref<Object> pressed; // the element that was pressed; a drag stays with it
    Ref<Object> over;    // the element under the finger now
    bool dragging = false;
};

}
