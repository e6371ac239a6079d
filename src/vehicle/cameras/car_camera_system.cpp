#include "vehicle/cameras/car_camera_system.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/cameras/cinematic_camera.h"
#include "vehicle/driving/vehicle_control.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(CarCameraSystem, FreeLookCam, DefaultCam, WheelCam, SpoilerCam, DecalCam, BoundingAnchors, SpoilerAnchor)
SCENE_OPERATIONS(CarCameraSystem, EnableFreeLookCamera, EnableClassicCam, EnableDefaultCamera, EnableWheelCam,
                 EnableSpoilerCam, EnableDecalCam, EnableGameOverDecalCam, EnableClassicCam_MainMenu)
SCENE_FIELDS(GarageCameraSwitcher, ClassicCamera)
SCENE_OPERATIONS(GarageCameraSwitcher, SetProperDefaultCamera)

void CarCameraSystem::OnCreate()
{
    Newest::OnCreate();
    if (!OpenScreens::Has(GameScreen::GameOver)) return;
    for (const Ref<VirtualCamera>& camera : {DefaultCam, WheelCam, SpoilerCam, DecalCam})
        if (camera) camera->fieldOfView -= 10; // the car has less room there
}

void CarCameraSystem::OnStart()
{
    if (OpenScreens::Has(GameScreen::Level)) return Destroy(&Owner());
    car = Owner().GetInParents<VehicleControl>();
    SetupBoundingAnchors();
    SetupWheelCamAnchors();
    SetupSpoilerCamAnchors();

    constexpr float UsualHalf = 2.2f, FartherByMetre = 1.5f; // the longer the car, the more must be in the picture
    const float longer = car ? std::max(BodyBounds(car->Get<Cars>()).extents.z - UsualHalf, 0.0f) : 0;
    for (const Ref<VirtualCamera>& camera : {SpoilerCam, DecalCam})
        if (camera) camera->offset += glm::normalize(camera->offset) * longer * FartherByMetre;
}

void CarCameraSystem::Show(const VirtualCamera* one)
{
    for (const Ref<VirtualCamera>& camera : {FreeLookCam, DefaultCam, WheelCam, SpoilerCam, DecalCam})
        if (camera) camera->SetEnabled(camera == one);
}

void CarCameraSystem::EnableFreeLookCamera()
{
    Show(FreeLookCam);
    const auto garage = GarageCameraSwitcher::Instance();
    if (garage && garage->ClassicCamera) garage->ClassicCamera->SetEnabled(false);
}

void CarCameraSystem::EnableClassicCam()
{
    const auto garage = GarageCameraSwitcher::Instance();
    if (!garage || !garage->ClassicCamera) return;
    Show(nullptr);
    garage->ClassicCamera->SetEnabled(true);
}

void GarageCameraSwitcher::SetProperDefaultCamera() const
{
    if (const auto cameras = CarCameraSystem::Instance()) cameras->EnableDefaultCamera();
}

void CarCameraSystem::SetupBoundingAnchors()
{
    if (car && BoundingAnchors) StandAmongWheels(*BoundingAnchors, *car);
}

void CarCameraSystem::SetupWheelCamAnchors()
{
    if (car && WheelCam) WheelCam->lookAt = car->carWheels.wheels.backLeft;
}

void CarCameraSystem::SetupSpoilerCamAnchors()
{
    if (car && SpoilerCam) SpoilerCam->lookAt = SpoilerAnchor ? SpoilerAnchor.Get() : &car->Owner();
}
