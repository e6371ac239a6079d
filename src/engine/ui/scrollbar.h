// Shows how far a ScrollView has come, and moves it when its handle is dragged.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/box.h"
#include "engine/ui/control.h"

namespace engine
{

class Scrollbar : public Control
{
    COMPONENT(Scrollbar)

public:
    bool upright = true;
    Ref<Box> handle; // stretched within its parent
    float value = 0; // 0..1, from the left or from the bottom
    float share = 1; // how much of the content can be seen: the length of the handle
    Event<float> changed;

    void SetValue(float to);
    void SetSilently(float to, float visibleShare);

private:
    void OnEnable() override { Show(); }
    void OnDragBegin(const Pointer& pointer) override;
    void OnDrag(const Pointer& pointer) override;
    float At(Vector2 pixel) const;
    void Show();

    float grip = 0; // where in the handle the finger holds it
};

}
