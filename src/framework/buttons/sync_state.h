// Let what stands on a button follow its state with colours of its own, beyond what the button does by itself.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/ui/text.h"

#include <optional>
#include <vector>

namespace framework
{

class SyncState : public Component
{
    COMPONENT(SyncState)

public:
    enum class State { Normal, Highlighted, Pressed, Disabled };

protected:
    virtual void StateChanged(State state) = 0;
    void OnCreate() override;
    void OnFrame() override;

private:
    State CurrentState() const;

    State shown = State::Normal;
};

// The normal colour is that of the first image when the component is created.
class SyncStateImageColors : public SyncState
{
    COMPONENT(SyncStateImageColors)

public:
    Color DisabledColor, HighlightedColor, PressedColor;
    std::vector<Ref<Image>> Images;

private:
    void OnCreate() override;
    void StateChanged(State state) override;

    Color normal;
};

// Of all texts of its object and below it, with their shadows and outlines where they have some. The normal
// colours are those of the first one that has them.
class SyncStateTextColors : public SyncState
{
    COMPONENT(SyncStateTextColors)

public:
    Color DisabledTextColor, HighlightedTextColor, PressedTextColor;
    Color DisabledShadowColor, HighlightedShadowColor, PressedShadowColor;
    Color DisabledOutlineColor, HighlightedOutlineColor, PressedOutlineColor;

private:
    void OnCreate() override;
    void StateChanged(State state) override;

    struct Part
    {
        std::vector<Ref<Text>> texts; // that have it
        Color normal;
    };
    Part letters, shadows, outlines;
};

}
