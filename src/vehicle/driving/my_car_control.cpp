#include "vehicle/driving/my_car_control.h"

#include "core/state/neighbours.h"
#include "vehicle/drive/drop_point.h"

SCENE_FIELDS(MyCarControl, OnDirectionChanged, OnInclinationChanged)

int MyCarControl::direction() const
{
    if (NeutralGear || currentGear < 0) return 0;
    return currentGear == 0 ? -1 : 1;
}

Object& MyCarControl::CarGroundTransform()
{
    if (!carGroundTransform)
    {
        carGroundTransform = CreateObject("CarGroundTransform", &Owner());
        carGroundTransform->SetLocalPosition({0, 0.15f, 0});
    }
    return *carGroundTransform;
}

void MyCarControl::LeaveDropPoint() const
{
    constexpr float Gone = 20; // metres
    const auto point = DropPoint::last;
    if (!point || KRVGameConstants::neighbours.IsMissionActive()) return;
    if (glm::distance(point->Owner().Position(), Owner().Position()) <= Gone) return;
    DropPoint::last = nullptr;
    point->Refresh();
}

void MyCarControl::OnLateFrame()
{
    LeaveDropPoint();
    constexpr float MaxAllowedInclination = 5; // degrees
    if (std::exchange(lastDirection, direction()) != direction()) OnDirectionChanged(lastDirection);
    const bool climbs = SignedAngle(Up, Owner().Up(), -Owner().Right()) >= MaxAllowedInclination;
    if (std::exchange(isInclined, climbs) != climbs) OnInclinationChanged(climbs);
}
