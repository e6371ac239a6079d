// An older form of the screen after a wreck with a passenger: the sad instructor, and a way to go on without the passenger.
#pragma once

#include "play/hud/revive_popup.h"

class MissionDamageScreen : public ShowRevivePopup
{
    COMPONENT(MissionDamageScreen)

public:
    MissionDamageScreen() { isForRides = true; }

    Ref<Object> thisPanel;
    Ref<Object> team_one_Sad, team_two_Sad; // by the instructors that the player has chosen

    void Hide() { Close(); }
    void Skip() override;
    void AbortMission(); // the drive goes on

private:
    void Open() override;
    void Close() override;
    bool IsOpen() const override { return thisPanel->IsActive(); }
    const char* Video() const override;
};
