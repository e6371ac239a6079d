#include "guidance/minimap/minimap_destination_pointer.h"

#include "core/state/device.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "guidance/dynamic_arrow_manager.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/my_car_control.h"

using namespace KRVGameConstants;

SCENE_FIELDS(MinimapDestinationPointer, ASource, m_Render, distance)
SCENE_FIELDS(DestinationReachedNotification, notificationPanel)
SCENE_NEEDS(DestinationReachedNotification, notificationPanel)

void MinimapDestinationPointer::SetColor(Color color)
{
    for (const auto& part : m_Render) part->color = color.WithAlpha(part->color.a);
}

void MinimapDestinationPointer::OnEnable()
{
    if (ASource) ASource->Play();
    if (IsMissionActive()) // the place marks itself
        for (const auto& part : m_Render) part->SetEnabled(false);
}

void MinimapDestinationPointer::OnFrame()
{
    const auto level = LevelController::Instance();
    if (!level || !level->myCar || IsMissionActive()) return; // a ride has its own end
    if (glm::distance(Owner().Position(), level->myCar->Owner().Position()) < distance && MayArrive(*level->myCar))
        Arrive();
}

bool MinimapDestinationPointer::MayArrive(const VehicleControl& car) const
{
    constexpr float Resting = 0.5f; // metres per second
    return !waitsForStop || glm::length(car.myRigidbody->Velocity()) < Resting;
}

void MinimapDestinationPointer::Arrive()
{
    if (!Owner().IsActive()) return; // a car has several colliders
    MiniMapVariables::isIconPressed = false;
    MiniMapVariables::CanSetmarker = true;
    DynamicArrowManager::Stop();
    if (const auto notice = DestinationReachedNotification::Instance())
    {
        notice->notificationPanel->SetActive(true);
        notice->DisableNotification();
    }
    arrived();
    MiniMapVariables::Destination.clear();
    Owner().SetActive(false);
    Owner().Destroy();
}

void MinimapDestinationPointer::OnTriggerEnter(Collider& other)
{
    const auto* car = other.Owner().GetInParents<MyCarControl>();
    if (!IsMissionActive() && car && MayArrive(*car)) Arrive();
}

void DestinationReachedNotification::DisableNotification() { StartRoutine(Disable()); }

Routine DestinationReachedNotification::Disable()
{
    constexpr float Stays = 7; // seconds, unless a passenger gets in there, whose way only begins
    for (float shown = 0; shown < Stays && !IsMissionActive(); shown += time::Delta()) co_await NextFrame();
    notificationPanel->SetActive(false);
}
