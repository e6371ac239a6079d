// The views of the player's car in a level: from behind, from above, from the driver's seat and so on. The car brings the
// set in, as "CAMERA_SET_INGAME". Which view is shown follows the buttons of the screen, the gear and what happens.
#pragma once

#include "engine/cameras/camera_brain.h"
#include "engine/core/routine.h"
#include "framework/game/newest.h"

enum class CarViews { DEFAULT, REAR, TOP, INCLINED, ATTACHED, INTERIOR, BONET };
// When a view can be used: driving alone, or pulling something.
enum class CarStates { SINGLE = 2, ATTACHED = 4 };

class Cars;
class MyCarControl;

class MyCarCamera : public Newest<MyCarCamera>
{
    COMPONENT(MyCarCamera)

public:
    struct CameraView
    {
        CarViews CarView = CarViews::DEFAULT;
        Ref<VirtualCamera> GameCamera;
        std::vector<CarStates> CarState{CarStates::SINGLE};

        bool isActive() const;
    };
    std::vector<CameraView> MyGameCameras; // in the order in which the player steps through them, the top view last
    bool ReverseCameraActive = true;       // shows what is behind the car while it reverses
    bool InclinedCameraActive = false;     // older sets have it: a car that climbs is seen as before
    // That view's camera while the gear has asked for it, and not the player: from above and behind, so that the car still points away
    // and left stays left. None: it looks back then too.
    Ref<VirtualCamera> BackingUp;
    // Shows car and street beside the card that introduces the level, in place of the view that the level begins with.
    Ref<VirtualCamera> Introducing;

    // A forced view is shown without becoming the player's own. A view that can't be used gives way to the first one
    // that can.
    void ChangeCamera(CarViews view, bool isForced);
    void ChangeCamera();      // to the next one
    void BackCam();           // the first button: from behind, from the seat, from the bonnet
    void NormalCam();         // the second one: from behind, or looking back
    void GlanceBack(bool on); // for as long as its key is down
    // What the car tells of its way, for scenes too: -1 in reverse, 0 in neutral, 1 forwards; and 1 uphill, which changes no view.
    void SwitchToRear(int direction);
    void SwitchToInclined(int inclinedState);
    // While people get in or out. The view from the seat then gives way to the one from above: they stoop through the roof.
    void WatchPassengers(bool on);
    // Shows the view that the player used last, and ends when the picture has arrived there.
    Routine StartActiveCamera();

    CarViews CurrentCarView() const { return currentCarView; }
    CarViews LastCarView() const;         // as the player left it; kept from level to level
    float Leans() const { return leans; } // metres that the driver's eyes are nearer to the windscreen than usual
    VirtualCamera* TopCamera() const;
    Camera* RenderCamera() const; // which shows them all

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

    void InitialiseCameras();
    void Show(VirtualCamera* camera, bool isShown) const;
    void LeanForward();
    void WatchWayBack();
    bool IsGoalBehind() const;
    Object* SubjectOf(CarViews view) const;
    const CameraView* Usable(CarViews view) const;
    bool HasView(CarViews view) const;
    void SetLastCarView(CarViews view) const;
    Routine WatchWayBackLater();

    CarViews currentCarView = CarViews::DEFAULT;
    size_t cameraSwitchCount = 0; // where the player is among the usable views
    bool isRestored = false;      // the view of the last level is shown
    bool watchesPassengers = false;
    bool backsUp = false;     // the next change is to the view for that
    int lastDirection = 0;    // -1: the car reverses
    bool hasLookedUp = false; // from its way back, since it stands
    float leans = 0;
    float unlike = 0; // seconds for which the view hasn't been that of what the car does
    Ref<MyCarControl> myactiveCar;
    Ref<Cars> _myCar;
    Ref<CameraBrain> cameraController;
    Ref<VirtualCamera> currentVCam;
};
