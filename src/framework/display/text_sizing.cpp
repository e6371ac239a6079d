#include "framework/display/text_sizing.h"

#include "engine/app/screen.h"
#include "engine/core/log.h"
#include "engine/ui/layout.h"

namespace framework
{

SCENE_FIELDS(GridlayoutSizeWidthToFill)
SCENE_FIELDS(MatchTextSizes, TextComponents, MinSize, MaxSize)
SCENE_FIELDS(ScaleTextBasedOnScreenSize, ReferenceSizeInInches, MinSize, MaxSize, ScreenDpiEditForTesting)
SCENE_FIELDS(GradientText, TopColor, BottomColor)

void MatchTextSizes::RunMethod()
{
    float smallest = static_cast<float>(MaxSize);
    for (Text* text : TextComponents)
        if (text && text->Owner().IsActive())
            smallest = std::min(smallest, text->BestFitSize(static_cast<float>(MinSize), smallest));
    for (Text* text : TextComponents)
    {
        if (!text) continue;
        text->bestFit = false;
        text->size = smallest;
    }
}

void ScaleTextBasedOnScreenSize::OnCreate()
{
    if (const auto* text = Get<Text>()) ownSize = text->size;
    ScreenDpiEditForTesting = screen::Dpi();
    if (ScreenDpiEditForTesting == 0) log::Warning("Screen.dpi is 0. Not performing text scaling");
    RunOnState::OnCreate();
}

void ScaleTextBasedOnScreenSize::RunMethod()
{
    auto* text = Get<Text>();
    if (!text || ScreenDpiEditForTesting == 0) return;
    const float inches = static_cast<float>(screen::Height()) / ScreenDpiEditForTesting;
    text->size = Clamp(std::ceil(ReferenceSizeInInches / inches * ownSize), static_cast<float>(MinSize),
                       static_cast<float>(MaxSize));
}

void GridlayoutSizeWidthToFill::OnStart()
{
    auto* grid = Get<GridLayout>();
    const auto* box = Get<Box>();
    if (!grid || !box || grid->columns == 0) return;
    const float room = box->Size().x - grid->spacing.x * static_cast<float>(grid->columns + 1);
    grid->cellSize.x = static_cast<float>(static_cast<int>(room) / grid->columns);
}

void GradientText::Change(std::span<DrawPoint> points)
{
    if (points.empty()) return;
    const auto [lowest, highest] = std::ranges::minmax_element(points, {}, [](auto& p) { return p.position.y; });
    const float bottom = lowest->position.y, top = highest->position.y;
    for (DrawPoint& point : points)
        point.color = Lerp(BottomColor, TopColor, InverseLerp(bottom, top, point.position.y));
}

}
