// Keep texts and grids in proportion.
#pragma once

#include "engine/ui/text.h"
#include "framework/utilities/run_on_state.h"

#include <vector>

namespace framework
{

// Gives several texts one size: the largest at which each of them fits into its box.
class MatchTextSizes : public RunOnState
{
    COMPONENT(MatchTextSizes)

public:
    std::vector<Ref<Text>> TextComponents;
    int MinSize = 10, MaxSize = 60; // units

private:
    void RunMethod() override;
};

// Makes the text of its object larger on small screens, so that it stays readable.
class ScaleTextBasedOnScreenSize : public RunOnState
{
    COMPONENT(ScaleTextBasedOnScreenSize)

public:
    float ReferenceSizeInInches = 4;   // height of the screen on which the text has its own size
    int MinSize = 10, MaxSize = 60;    // units
    float ScreenDpiEditForTesting = 0; // that of the screen; may be changed to try another

private:
    void OnCreate() override;
    void RunMethod() override;

    float ownSize = 0;
};

// Makes the cells of the grid beside it as wide as its columns allow, in whole units, with a gap at each end.
class GridlayoutSizeWidthToFill : public Component
{
    COMPONENT(GridlayoutSizeWidthToFill)

    void OnStart() override;
};

// Lets the colour of a text flow from its highest to its lowest letter.
class GradientText : public DrawEffect
{
    COMPONENT(GradientText)

public:
    Color TopColor, BottomColor{0, 0, 0, 1};

private:
    void Change(std::span<DrawPoint> points) override;
    bool Describe(Fingerprint& print) const override
    {
        print.Add(TopColor, BottomColor);
        return true;
    }
};

}
