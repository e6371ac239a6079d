// The cameras around a car on show, which every car brings along as "Showcase": garages and menus switch from one to the
// next. A car that drives in a level leaves them at home.
#pragma once

#include "engine/cameras/free_look_camera.h"
#include "engine/cameras/target_group.h"
#include "framework/game/newest.h"
#include "vehicle/driving/vehicle_control.h"

class CarCameraSystem : public Newest<CarCameraSystem>
{
    COMPONENT(CarCameraSystem)

public:
    Ref<VirtualCamera> FreeLookCam; // which the player turns around the car
    Ref<VirtualCamera> DefaultCam, WheelCam, SpoilerCam, DecalCam;
    Ref<TargetGroup> BoundingAnchors; // stands in the middle of the wheels
    Ref<Object> SpoilerAnchor;        // none: the car

    void EnableFreeLookCamera();
    void EnableClassicCam(); // the garage's own, where there is one
    void EnableDefaultCamera() { EnableClassicCam(); }
    void EnableClassicCam_MainMenu() { EnableClassicCam(); }
    void EnableWheelCam() { Show(WheelCam); }
    void EnableSpoilerCam() { Show(SpoilerCam); }
    void EnableDecalCam() { Show(DecalCam); }
    void EnableGameOverDecalCam() { Show(nullptr); }

    void SetupBoundingAnchors();
    void SetupWheelCamAnchors();
    void SetupSpoilerCamAnchors();

private:
    void OnCreate() override;
    void OnStart() override;
    void Show(const VirtualCamera* one); // and none of the others

    Ref<VehicleControl> car;
};

// Owns the camera that a garage begins with.
class GarageCameraSwitcher : public Newest<GarageCameraSwitcher>
{
    COMPONENT(GarageCameraSwitcher)

public:
    Ref<VirtualCamera> ClassicCamera;

    void SetProperDefaultCamera() const; // shows it
};
