// On an image: a bar that grows from nothing to its value, with the percentage beside it.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"

class ImageFillAnimate : public Component
{
    COMPONENT(ImageFillAnimate)

public:
    Ref<Text> displayText;
    float cooldownSpeed = 1, cooldownTimeout = 1; // it takes timeout / speed seconds
    float TargetValue = 0;                        // may be more than the bar can show

    void StartCoolDown() { cooldownActive = true; }
    void StopCooldown();

private:
    void OnEnable() override { cooldownTimeRemaining = cooldownTimeout; }
    void OnFrame() override;
    void Show(float share);

    float cooldownTimeRemaining = 0;
    bool cooldownActive = false;
};
