// Pictures of the city on both sides of the entry pass, which change in turn.
#pragma once

#include "engine/core/component.h"
#include "engine/ui/image.h"

class EntryPassImageChanges : public Component
{
    COMPONENT(EntryPassImageChanges)

public:
    std::vector<Ref<Sprite>> leftPanelSpriteList, rightPanelSpriteList;
    Ref<Image> leftSideImage, rightSideImage;
    Ref<Image> leftSideImageTransition, rightSideImageTransition; // behind them: what comes next

private:
    void OnEnable() override;
    Routine Change();
    Routine Fade(Ref<Image> image, Ref<Image> behind, Ref<Sprite> next, float seconds);
};
