// Counts down beside a popup that offers to drive on. Nothing happens at 0.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"

class RevivePopUp : public framework::Newest<RevivePopUp>
{
    COMPONENT(RevivePopUp)

public:
    int ReviveDuration = 5; // seconds, also while the game stands still
    Ref<Text> CounterText;
    Ref<Image> RingFill;

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

    double startTime = 0;
    bool isCounting = false;
};
