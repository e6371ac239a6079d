// Below a FreeDriveRevivePopup, and switched off: a scene switches it on when the time of the drive is up.
#pragma once

#include "ui/freedrive/free_drive_revive_popup.h"

class FreeDriveReviveActivated : public Component
{
    COMPONENT(FreeDriveReviveActivated)

public:
    Ref<FreeDriveRevivePopup> revivePopup; // none: that of its parent

private:
    void OnEnable() override;
};
