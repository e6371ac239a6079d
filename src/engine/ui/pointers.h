// Pointer dispatch: follows every finger over the interface and calls the pointer hooks.
//
// A notice goes to the nearest object, from the touched one upwards, that has a component listening for it.
// So a list can be dragged by the buttons in it: once the finger has moved far enough, the button lets go and
// the list follows.
#pragma once

#include "engine/core/hooks.h"
#include "engine/core/object.h"
#include "engine/input/pointer.h"

#include <map>

namespace engine
{

class Pointers
{
public:
    void Press(int finger, Vector2 position, Object* under);
    void Move(int finger, Vector2 position, Object* under, float dragThreshold);
    void Release(int finger, Vector2 position, Object* under);
    // Fingers let go of what has been hidden or destroyed.
    void LetGoOfHidden();

    bool IsOver(int finger) const; // -1: any
    Ref<Object> selected;

private:
    struct Finger
    {
        Pointer pointer;
        Ref<Object> entered, pressed, clicked, dragged; // who is told
    };
    void SetOver(Finger& finger, Object* under);
    void LetGo(Finger& finger);
    void Step(Finger& finger, Vector2 position, Object* under);

    std::map<int, Finger> fingers;
};

}
