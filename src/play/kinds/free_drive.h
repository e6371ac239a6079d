// The city as one likes: nothing to reach, and most rules only warn.
#pragma once

#include "engine/core/math.h"
#include "play/kinds/drive_kind.h"

class FreeDriving : public DriveKind
{
public:
    FreeDriving();

private:
    void Begin() override;
    void Introduced(GamePlayManager& level) override;
    void Describe(AnalyticsEvent& begins) const override;
    const char* Help(GamePlayManager& level) override;
    void Left() override;
    const char* AsksBeforeLeaving() const override;
    bool LeadsOn() const override { return false; }
    std::pair<int, int> Earned() const override;

    Vector3 heldAt{0};
    float triedInVain = 0; // seconds
    bool wasTrying = false;
};
