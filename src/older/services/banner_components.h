// Components that show the banner on the screens where it may be, and take it away from the others.
#pragma once

#include "engine/core/component.h"

class ShowHideAdbanner : public Component
{
    COMPONENT(ShowHideAdbanner)

public:
    bool ShowOnStart = true, HideOnDestroy = true;
    bool isInGame = false; // on the road, where the studio may have switched it off

private:
    void OnEnable() override { Toggle(ShowOnStart); }
    void OnDisable() override { Toggle(!HideOnDestroy); }
    void Toggle(bool on) const;
};

// Not while this is there.
class ShowHideBannerInterimRewards : public Component
{
    COMPONENT(ShowHideBannerInterimRewards)
    void OnEnable() override;
    void OnDisable() override;
};

// When this goes.
class OndisableShowBanner : public Component
{
    COMPONENT(OndisableShowBanner)
    void OnDisable() override;
};
