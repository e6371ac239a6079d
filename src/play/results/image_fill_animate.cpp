#include "play/results/image_fill_animate.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"

SCENE_FIELDS(ImageFillAnimate, displayText, cooldownSpeed, cooldownTimeout, TargetValue)
SCENE_OPERATIONS(ImageFillAnimate, StartCoolDown, StopCooldown)

void ImageFillAnimate::OnFrame()
{
    if (!cooldownActive) return;
    cooldownTimeRemaining -= time::Delta() * cooldownSpeed;
    if (cooldownTimeRemaining <= 0 || cooldownTimeout <= 0) return StopCooldown();
    Show(TargetValue * (1 - cooldownTimeRemaining / cooldownTimeout));
}

void ImageFillAnimate::StopCooldown()
{
    Show(TargetValue);
    cooldownTimeRemaining = 0;
    cooldownActive = false;
}

void ImageFillAnimate::Show(float share)
{
    share = Clamp01(share);
    if (auto* bar = Get<Image>()) bar->fillAmount = share;
    if (displayText) displayText->SetText(fmt::format("{}%", std::lround(share * 100)));
}
