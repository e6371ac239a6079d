#include "vehicle/controls/steering.h"

#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/storage/preferences.h"
#include "engine/ui/box.h"
#include "engine/ui/pointer_events.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/slow_motion.h"

SCENE_FIELDS(Steering, UI_Element, maximumSteeringAngle, wheelReleasedSpeed)
SCENE_NEEDS(Steering, UI_Element)
SCENE_OPERATIONS(Steering, TurnTo)

namespace
{
constexpr float BlindSpot = 20;  // pixels around the middle, where a finger has no direction
constexpr float ShownPace = 700; // degrees a second

float AngleFromTop(Vector2 offset) { return glm::degrees(std::atan2(std::abs(offset.x), offset.y)); }
}

void Steering::OnStart()
{
    if (!UI_Element) return;
    auto* finger = UI_Element->Get<PointerEvents>();
    if (!finger) finger = &UI_Element->Owner().Add<PointerEvents>();
    finger->pressed.Add(this, &Steering::PressEvent);
    finger->dragged.Add(this, &Steering::DragEvent);
    finger->released.Add(this, &Steering::ReleaseEvent);
}

void Steering::OnDisable()
{
    wheelAngle = 0;
    wheelBeingHeld = isTurnedByKey = false;
}

Vector2 Steering::FromCenter(const Pointer& pointer) const
{
    const Box& box = *UI_Element->Get<Box>();
    return pointer.position - box.ToScreen(box.Area().Center());
}

void Steering::PressEvent(const Pointer& pointer)
{
    if (const auto hud = DrivingHud::Instance()) hud->EndFirstDriveTutorial();
    wheelBeingHeld = true;
    wheelPrevAngle = AngleFromTop(FromCenter(pointer));
}

void Steering::DragEvent(const Pointer& pointer)
{
    DriverReacts();
    TellNewcomer();

    const Vector2 offset = FromCenter(pointer);
    const float angle = AngleFromTop(offset);
    if (glm::length(offset) > BlindSpot)
    {
        const float turned = (angle - wheelPrevAngle) * (offset.x > 0 ? 1 : -1);
        wheelAngle = Clamp(wheelAngle + turned, -maximumSteeringAngle, maximumSteeringAngle);
    }
    wheelPrevAngle = angle;
}

void Steering::TellNewcomer() const
{
    if (!KRVGameConstants::KnowsControls.IsSet() || KRVGameConstants::isNewUser) turnedByNewcomer();
}

void Steering::ReleaseEvent(const Pointer& pointer)
{
    DragEvent(pointer);
    wheelBeingHeld = false;
}

void Steering::TurnTo(float amount)
{
    isTurnedByKey = amount != 0;
    if (isTurnedByKey) DriverReacts(), TellNewcomer();
    wheelAngle = amount * maximumSteeringAngle;
}

void Steering::OnFrame()
{
    if (!wheelBeingHeld && !isTurnedByKey) wheelAngle = MoveToward(wheelAngle, 0, wheelReleasedSpeed * time::Delta());
    shownAngle = wheelBeingHeld ? wheelAngle : MoveToward(shownAngle, wheelAngle, ShownPace * time::Delta());
    UI_Element->Owner().SetLocalAngles({0, 0, -shownAngle});
}
