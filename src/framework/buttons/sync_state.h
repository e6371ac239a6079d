// Let what stands on a button follow its state with colours of its own, beyond what the button does by itself.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/ui/text.h"

#include <optional>
#include <vector>

namespace framework
{

class SyncState : public engine::Component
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
    engine::Color DisabledColor, HighlightedColor, PressedColor;
    std::vector<engine::Ref<engine::Image>> Images;

private:
    void OnCreate() override;
    void StateChanged(State state) override;

    engine::Color normal;
};

// Of all texts of its object and below it, with their shadows and outlines where they have some. The normal
// colours are those of the first one that has them.
class SyncStateTextColors : public SyncState
{
    COMPONENT(SyncStateTextColors)

public:
    engine::Color DisabledTextColor, HighlightedTextColor, PressedTextColor;
    engine::Color DisabledShadowColor, HighlightedShadowColor, PressedShadowColor;
    engine::Color DisabledOutlineColor, HighlightedOutlineColor, PressedOutlineColor;

private:
    void OnCreate() override;
    void StateChanged(State state) override;

    struct Part
    {
        std::vector<engine::Ref<engine::Text>> texts; // that have it
        engine::Color normal;
    };
    Part letters, shadows, outlines;
};

}
