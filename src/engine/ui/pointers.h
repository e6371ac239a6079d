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
#include <unordered_map>

namespace engine
{

class Pointers
{
public:
    // `isMeant`: also for what has just appeared.
    void Press(int finger, Vector2 position, Object* under, bool isMeant);
    void Move(int finger, Vector2 position, Object* under, float dragThreshold);
    void Release(int finger, Vector2 position, Object* under);
    void ClickNext(); // what another click of its frame has made wait
    // Fingers let go of what has been hidden or destroyed.
    void LetGoOfHidden();

    // For a moment after a control has appeared, or has come out from under a dialog, clicks are not meant for it: a
    // double click on one page must not press the next one too.
    bool HasSettled(const Object& control) const;
    void SeeControls(const std::vector<Object*>& reachable); // each frame

    bool IsOver(int finger) const; // -1: any
    bool HasPressed(int finger, const Object& element) const;
    Ref<Object> selected;

private:
    struct Finger
    {
        Pointer pointer;
        Ref<Object> entered, pressed, clicked, dragged; // which are told
    };
    void SetOver(Finger& finger, Object* under);
    void LetGo(Finger& finger);
    void Step(Finger& finger, Vector2 position, Object* under);

    // Of the same frame as another one: a horn and an indicator both count, but a click that has led to another page, or has
    // opened a dialog, is the last one.
    struct Clicked
    {
        Ref<Object> on;
        Pointer pointer;
    };
    void Click(const Clicked& next);

    std::map<int, Finger> fingers;
    std::vector<Clicked> waiting;
    std::unordered_map<const Object*, double> reachableSince; // controls; real time
    uint64_t lastClick = 0;                                   // the frame
    Ref<Object> lastClicked;
};

namespace ui
{
inline constexpr float Rest = 0.3f; // seconds for which what has just appeared takes no clicks
bool HasSettled(const Object& control);
}

}
