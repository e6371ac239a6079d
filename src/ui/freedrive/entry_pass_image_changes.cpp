#include "ui/freedrive/entry_pass_image_changes.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"

SCENE_FIELDS(EntryPassImageChanges, leftPanelSpriteList, rightPanelSpriteList, leftSideImage, rightSideImage,
             leftSideImageTransition, rightSideImageTransition)
SCENE_NEEDS(EntryPassImageChanges, leftPanelSpriteList, rightPanelSpriteList, leftSideImage, rightSideImage,
            leftSideImageTransition, rightSideImageTransition)

void EntryPassImageChanges::OnEnable() { StartRoutine(Change()); }

Routine EntryPassImageChanges::Change()
{
    leftSideImage->sprite = leftPanelSpriteList.front();
    rightSideImage->sprite = rightPanelSpriteList.front();
    leftSideImage->color = rightSideImage->color = {1, 1, 1, 1};
    for (size_t i = 1;; ++i)
    {
        co_await RealSeconds(2);
        const auto& right = rightPanelSpriteList;
        StartRoutine(Fade(rightSideImage, rightSideImageTransition, right[i % right.size()], 0.5f));
        co_await RealSeconds(2);
        const auto& left = leftPanelSpriteList;
        StartRoutine(Fade(leftSideImage, leftSideImageTransition, left[i % left.size()], 0.25f));
    }
}

Routine EntryPassImageChanges::Fade(Ref<Image> image, Ref<Image> behind, Ref<Sprite> next, float seconds)
{
    behind->sprite = next;
    for (float opacity = 1; opacity > 0; opacity -= time::RealDelta() / seconds)
    {
        image->color.a = opacity;
        co_await NextFrame();
    }
    image->sprite = next;
    image->color.a = 1;
}
