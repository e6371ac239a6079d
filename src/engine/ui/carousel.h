// A row of elements of which one always stands in the middle. A drag or a flick, the wheel, a tap on a button among them and
// the arrow keys bring another one there. The elements are the objects below it; a Group lets those at the sides fade.
//
//     { "type": "Carousel", "pitch": 240, "endless": true, "changed": [{ "target": "/Shop", "call": "Shop.Show" }] }
#pragma once

#include "engine/core/event.h"
#include "engine/input/pointer.h"
#include "engine/ui/box.h"

namespace engine
{

class Carousel : public Component
{
    COMPONENT(Carousel)

public:
    int selected = 0; // the one in the middle, as it begins; from then on Select
    bool vertical = false;
    bool endless = false;                           // after the last one comes the first
    int reach = 2;                                  // elements that can be seen on each side of the middle
    float pitch = 200;                              // units from one element to the next
    float sideScale = 0.8f, sideOpacity = 0.6f;     // of the neighbours of the one in the middle
    float glide = 0.12f;                            // seconds for most of the way to the next
    std::vector<std::string> keys{"Left", "Right"}; // for the one before and the next one
    Event<int> changed;

    void Select(int index); // nothing where there is no such element
    void SelectSilently(int index);
    void Next() { Step(1); }
    void Previous() { Step(-1); }
    void Roll(Vector2 notches); // of the mouse wheel

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDragBegin(const Pointer& pointer) override;
    void OnDrag(const Pointer& pointer) override;
    void OnDragEnd(const Pointer& pointer) override;

    int Count() const;
    void Step(int step);
    float WayTo(float place) const; // from what is shown; the short one
    void Arrange();

    std::optional<int> finger; // the one that drags it
    float shown = 0;           // the place in the middle, between two elements while it glides
    float dragged = 0;         // where the drag began
    float speed = 0;           // of the finger, in elements a second
};

}
