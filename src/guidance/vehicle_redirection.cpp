#include "guidance/vehicle_redirection.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/time.h"

SCENE_FIELDS(VehicleRedirectionModel, directionFromTargetLimit, wanderDistance, wanderTime, targetDistanceMargin)
SCENE_FIELDS(VehicleRedirectionView, RedirectionStatus)
SCENE_NEEDS(VehicleRedirectionView, RedirectionStatus)
SCENE_FIELDS(VehicleRedirectionManager)
SCENE_OPERATIONS(VehicleRedirectionManager, Init, SetVehicle, SetTarget, StartTracking, StopTracking)

void VehicleRedirectionModel::SetCurrentPosition(Vector3 position)
{
    if (position == currentPosition) return;
    OnCurrentPositionChanged();
    if (DistancefromTarget() <= targetDistanceMargin) OnTargetReached(targetPosition);
    currentPosition = position;
}

void VehicleRedirectionView::OnFrame()
{
    if (!model || !vehicleTransform) return;
    model->SetCurrentPosition(vehicleTransform->Position());
    model->CurrentDirection = vehicleTransform->Forward();
    constexpr const char* Texts[] = {nullptr, "ON TRACK", "OFF TRACK", "REDIRECTING", "REACHED"};
    if (const char* text = Texts[static_cast<size_t>(model->State())]) RedirectionStatus->text = text;
}

VehicleRedirectionController::VehicleRedirectionController(VehicleRedirectionModel& watched)
    : TrackerController(watched)
{
    model.OnWentOffTrack.Add(nullptr, [this] {
        log::Debug("VEHICLE REDIRECTION:--Redirecting Now");
        StartTracking();
    });
    model.OnTargetReached.Add(nullptr, [this](Vector3) {
        prevDistanceToTarget = std::numeric_limits<float>::infinity();
        model.WanderStartTime = time::Now();
    });
}

VehicleRedirectionManager& VehicleRedirectionManager::Instance()
{
    if (!instance) instance = CreateObject("VehicleRedirectionManager").Add<VehicleRedirectionManager>();
    return *instance;
}

void VehicleRedirectionManager::Init()
{
    if (controller) return;
    model = CopyOf(*resources::Load<VehicleRedirectionModel>(VehicleRedirectionModel::ResourcePath));
    view = Instantiate(*resources::Load<Object>("VehicleRedirection"), &Owner()).Get<VehicleRedirectionView>();
    view->model = model.get();
    controller = std::make_unique<VehicleRedirectionController>(*model);
    log::Debug("VEHICLE REDIRECTION:--Initialised");
}

void VehicleRedirectionManager::SetVehicle(Object* vehicleTransform)
{
    if (controller) view->vehicleTransform = vehicleTransform;
}

void VehicleRedirectionManager::SetTarget(Object* target)
{
    if (controller) model->targetPosition = target->Position();
}

void VehicleRedirectionManager::StartTracking()
{
    if (controller) controller->StartTracking();
}

void VehicleRedirectionManager::StopTracking()
{
    if (controller) controller->StopTracking();
}
