// Show one counter of a game item, or change it. `GameItemType` says whose it is and `Counter` its name.
#pragma once

#include "framework/items/game_item_context.h"

#include <vector>

namespace framework
{

// Writes into the Text of its object: {0} the amount, {1} the best one, {2} and {3} the same as they are saved,
// {4} the least and {5} the most that is possible, {6} the percentage between these.
class ShowCounter : public GameItemContextBaseSelectableTypeRunnableCounter
{
    COMPONENT(ShowCounter)

public:
    LocalisableText Text = LocalisableText::CreateNonLocalised("{0}"); // empty: the amount alone

protected:
    void RunMethod(bool isStart) override;
};

// Shows how full the counter is: 0 at its least, 1 at its most.
class SetFromCounterNormalisedAmount : public GameItemContextBaseSelectableTypeRunnableCounter
{
    COMPONENT(SetFromCounterNormalisedAmount)

protected:
    virtual void AssignAmount(float normalisedAmount) = 0;
    void RunMethod(bool isStart) final;
};

// The image of its object is filled as far as the counter is.
class SetImageFillFromCounter : public SetFromCounterNormalisedAmount
{
    COMPONENT(SetImageFillFromCounter)
    void AssignAmount(float normalisedAmount) override;
};

// All that its object shows takes a colour between that of an empty and that of a full counter.
// SetImageColorFromCounter, SetTextColorFromCounter and SetSpriteRendererColorFromCounter paint only what they are
// named after.
class SetColorFromCounter : public SetFromCounterNormalisedAmount
{
    COMPONENT(SetColorFromCounter)

public:
    std::vector<Color> Gradient;
    std::vector<float> Places; // of its colours, from 0 to 1; none: at even distances

private:
    void AssignAmount(float normalisedAmount) override;
    virtual void Paint(Color color);
    Color ColorAt(float normalisedAmount) const;
};

// Sets the counter once, at the start.
class SetCounter : public GameItemContextBaseSelectableTypeRunnableCounter
{
    COMPONENT(SetCounter)

public:
    bool UseDefaultAmount = true;
    int IntAmount = 0;
    float FloatAmount = 0;

protected:
    void RunMethod(bool isStart) override;
};

class ChangeCounterOverTime : public GameItemContextBaseSelectableTypeRunnableCounter
{
    COMPONENT(ChangeCounterOverTime)

public:
    bool OnlyWhenLevelRunning = true;
    // In a second. Whole numbers change by at most 1 in a frame.
    int IntAmount = 1;
    float FloatAmount = 1;

protected:
    void RunMethod(bool) override {}
    void OnFrame() override;

private:
    float pending = 0; // what a whole number is still to change by
};

}
