// A value that a finger drags along a track.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/box.h"
#include "engine/ui/control.h"

namespace engine
{

class Slider : public Control
{
    COMPONENT(Slider)

public:
    enum class Way { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

    float value = 0; // as it begins; from then on SetValue
    float min = 0, max = 1;
    bool wholeNumbers = false;
    Way way = Way::LeftToRight;
    Ref<Box> fill;   // stretched from the start of its parent to the value
    Ref<Box> handle; // stands at the value, within its parent
    Event<float> changed;

    float Value() const { return value; }
    void SetValue(float to);
    void SetSilently(float to);
    void SetRange(float from, float to);
    float Share() const { return InverseLerp(min, max, value); } // 0..1

private:
    void OnEnable() override { Show(); }
    void OnFrame() override { Show(); }
    void OnPointerDown(const Pointer& pointer) override;
    void OnDrag(const Pointer& pointer) override { Follow(pointer); }
    void OnDragBegin(const Pointer&) override {}
    void Follow(const Pointer& pointer);
    void Show();
};

}
