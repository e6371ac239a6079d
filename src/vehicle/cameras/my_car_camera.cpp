#include "vehicle/cameras/my_car_camera.h"

#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/app/screen.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/running.h"
#include "engine/storage/stored.h"
#include "engine/ui/canvas.h"
#include "services/firebase_helper.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/my_car_control.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(MyCarCamera::CameraView, CarView, GameCamera, CarState)
SCENE_FIELDS(MyCarCamera, MyGameCameras, ReverseCameraActive, InclinedCameraActive, BackingUp, Introducing)
SCENE_OPERATIONS(MyCarCamera, ChangeCamera, BackCam, NormalCam, GlanceBack, SwitchToRear, SwitchToInclined)

namespace
{

constexpr int Shown = 21, Hidden = 20; // priorities

// Weak devices run one view at a time; others keep all of them going, so that the picture can glide from one to the next.
bool RunsAllViews() { return KRVGameConstants::QLevel > 0; }

Stored<CarViews, int> LastView(const Object& set) { return {set.name + "_lastcarview", CarViews::DEFAULT}; }

// Metres down for each one ahead. At most so steeply may a view look down for the end of the road, where whoever comes towards the
// car appears, to lie below what the instructor says.
float SlopeToHorizon(const VirtualCamera& view)
{
    constexpr float Horizon = 0.19f; // of the picture's height, from the top; the words end at 0.14
    return std::tan(glm::radians(view.fieldOfView / 2)) * (1 - 2 * Horizon);
}

// At least so steeply, for the end of the car to stay in the picture.
float SlopeToRear(const VirtualCamera& view, const Bounds& body)
{
    constexpr float Lowest = 0.96f; // of the picture's height
    const float edge = std::atan(std::tan(glm::radians(view.fieldOfView / 2)) * (2 * Lowest - 1));
    return std::tan(std::atan2(view.offset.y, -view.offset.z - body.extents.z) - edge);
}

float LooksDown(const VirtualCamera& view)
{
    return (view.offset.y - view.lookOffset.y) / (view.lookOffset.z - view.offset.z);
}

// The views are made for a small car. From outside, the road before a longer and higher one must be seen too, and the line at
// which it has to stop.
void StepBack(VirtualCamera& view, const Bounds& body, const Bounds& usual)
{
    if (view.offset == Vector3(0)) return;
    constexpr float OverTheRoof = 2, Away = 1.6f; // times its additional height
    constexpr float Hidden = 6;                   // metres of road before it that it may hide
    const bool showsHorizon = view.lookOffset.z > 0 && LooksDown(view) < SlopeToHorizon(view);
    const float longer = body.extents.z - usual.extents.z, roof = body.Max().y, higher = roof - usual.Max().y;
    view.offset.z += std::copysign(longer + higher * Away, view.offset.z);
    view.lookOffset.z += std::copysign(longer, view.lookOffset.z);
    const float overTheRoof = roof + roof / Hidden * (body.extents.z + std::abs(view.offset.z));
    view.offset.y = std::max(view.offset.y + higher * OverTheRoof, overTheRoof);
    if (!showsHorizon) return;
    constexpr float Widest = 70; // degrees
    while (SlopeToRear(view, body) > SlopeToHorizon(view) && view.fieldOfView < Widest) ++view.fieldOfView;
    const float slope = std::max(SlopeToHorizon(view), SlopeToRear(view, body));
    if (LooksDown(view) > slope) view.lookOffset.z = view.offset.z + (view.offset.y - view.lookOffset.y) / slope;
}

// So far away that a long car is as large in the picture as a small one. The card lies beside the car, on its other side where one
// reads from the right, and below it in an upright window.
void MakeRoomForCard(VirtualCamera& view, const Bounds& body, const Bounds& usual)
{
    constexpr float Wide = 16 / 9.0f;
    const float aspect = static_cast<float>(screen::Width()) / static_cast<float>(screen::Height());
    const float size = glm::length(body.extents) / glm::length(usual.extents);
    Vector3 turn(std::min(aspect / Wide, 1.0f) * (Canvas::readsFromRight ? -1 : 1), 1, 1);
    if (aspect < 1) turn = {0, -1.5f, 1}; // it looks down
    view.offset *= Vector3(turn.x, 1, 1) * size;
    view.lookOffset *= turn * size;
}

void CountChange(CarViews view)
{
    if (view == CarViews::TOP) return;
    const std::string name = view == CarViews::DEFAULT ? "front" : text::ToLower(EnumName(view));
    KRVFirebaseHelper::LogFireBaseEvent("tap_camera_view", name, "tap", true);
}

// The first car of a level brings them.
void AddViews(const Cars& car)
{
    if (MyCarCamera::Instance()) return;
    const bool isRace = drive::IsRace();
    const auto* views = resources::Load<Object>(car._gameCameraRig);
    const auto* film = isRace ? resources::Load<Object>(car.CenimaticCameraRig) : nullptr;
    if (film) Instantiate(*film);
    if (!views) return;
    Instantiate(*views).name = car._gameCameraRig; // the player's last view is kept under it
    if (const auto camera = MyCarCamera::Instance())
        camera->ChangeCamera(isRace ? CarViews::DEFAULT : CarViews::TOP, true);
}
[[maybe_unused]] const HandlerId addsViews = Cars::enteredLevel.Add(AddViews);

}

bool MyCarCamera::CameraView::isActive() const
{
    return GameCamera && std::ranges::count(CarState, CarStates::SINGLE) > 0;
}

void MyCarCamera::OnCreate()
{
    Newest::OnCreate();
    const auto& running = Running<CameraBrain>::All();
    cameraController = running.empty() ? nullptr : running.front();
}

void MyCarCamera::OnStart() { InitialiseCameras(); }

void MyCarCamera::OnDestroy()
{
    SetLastCarView(currentCarView);
    Newest::OnDestroy();
}

void MyCarCamera::InitialiseCameras()
{
    myactiveCar = FindComponent<MyCarControl>();
    if (myactiveCar)
    {
        _myCar = myactiveCar->Get<Cars>();
        myactiveCar->OnDirectionChanged.Clear();
        myactiveCar->OnDirectionChanged.Add(this, &MyCarCamera::SwitchToRear);
        myactiveCar->OnInclinationChanged.Clear();
        myactiveCar->OnInclinationChanged.Add(this, &MyCarCamera::SwitchToInclined);
    }
    const Bounds body = BodyBounds(_myCar), usual = BodyBounds(nullptr);
    const Camera* picture = RenderCamera();
    std::vector<CameraView> all = MyGameCameras;
    all.push_back({CarViews::REAR, BackingUp});
    all.push_back({CarViews::TOP, Introducing});
    for (const CameraView& view : all)
    {
        if (!view.GameCamera) continue;
        if (Object* subject = SubjectOf(view.CarView)) view.GameCamera->follow = view.GameCamera->lookAt = subject;
        if (picture) view.GameCamera->farDistance = picture->farDistance;
        if (!RunsAllViews()) view.GameCamera->damping.z = 0;
        view.GameCamera == Introducing ? MakeRoomForCard(*Introducing, body, usual)
                                       : StepBack(*view.GameCamera, body, usual);
    }
}

// None without a car.
Object* MyCarCamera::SubjectOf(CarViews view) const
{
    if (_myCar && view == CarViews::INTERIOR && _myCar->interiorPoint) return _myCar->interiorPoint;
    if (_myCar && view == CarViews::BONET && _myCar->interiorPoint2) return _myCar->interiorPoint2;
    return myactiveCar ? &myactiveCar->Owner() : nullptr;
}

void MyCarCamera::ChangeCamera(CarViews view, bool isForced)
{
    CountChange(view);
    const bool isForGear = std::exchange(backsUp, false) && BackingUp;
    const CameraView* above = watchesPassengers && view == CarViews::INTERIOR ? Usable(CarViews::TOP) : nullptr;
    const CameraView* chosen = above ? above : Usable(view);
    if (!chosen)
    {
        const auto other = std::ranges::find_if(MyGameCameras, &CameraView::isActive);
        if (other != MyGameCameras.end()) ChangeCamera(other->CarView, false);
        return;
    }
    for (const CameraView& each : MyGameCameras) Show(each.GameCamera, &each == chosen && !isForGear);
    Show(BackingUp, isForGear);
    if (Introducing) Introducing->Owner().SetActive(isForced && !isRestored);
    currentVCam = isForGear ? BackingUp : chosen->GameCamera;
    if (_myCar && _myCar->interior) _myCar->SetupForInteriorMode(chosen->CarView == CarViews::INTERIOR);
    if (isForced) return;
    SetLastCarView(currentCarView);
    currentCarView = view;
}

void MyCarCamera::Show(VirtualCamera* camera, bool isShown) const
{
    if (!camera) return;
    if (RunsAllViews())
        camera->priority = isShown ? Shown : Hidden;
    else
        camera->SetEnabled(isShown);
}

void MyCarCamera::WatchWayBack()
{
    backsUp = true;
    ChangeCamera(CarViews::REAR, false);
}

void MyCarCamera::ChangeCamera()
{
    std::vector<CarViews> usable;
    for (const CameraView& view : MyGameCameras)
        if (view.isActive()) usable.push_back(view.CarView);
    for (size_t tries = 0; tries < usable.size(); ++tries)
    {
        cameraSwitchCount = (cameraSwitchCount + 1) % usable.size();
        if (usable[cameraSwitchCount] != currentCarView) return ChangeCamera(usable[cameraSwitchCount], false);
    }
}

void MyCarCamera::WatchPassengers(bool on)
{
    if (std::exchange(watchesPassengers, on) != on && currentCarView == CarViews::INTERIOR)
        ChangeCamera(CarViews::INTERIOR, true);
}

void MyCarCamera::BackCam()
{
    using enum CarViews;
    CarViews next = DEFAULT;
    const bool hasSeat = HasView(INTERIOR) && _myCar && _myCar->interiorPoint;
    if (currentCarView == DEFAULT) next = hasSeat ? INTERIOR : HasView(BONET) ? BONET : REAR;
    if (currentCarView == INTERIOR && HasView(BONET)) next = BONET;
    ChangeCamera(next, false);
}

void MyCarCamera::NormalCam()
{
    ChangeCamera(currentCarView == CarViews::DEFAULT ? CarViews::REAR : CarViews::DEFAULT, false);
}

// Where the car reverses meanwhile, its way back stays in the picture.
void MyCarCamera::GlanceBack(bool on)
{
    if (on)
        ChangeCamera(CarViews::REAR, false);
    else if (currentCarView == CarViews::REAR)
        ReverseCameraActive&& lastDirection == -1 ? WatchWayBack() : ChangeCamera(LastCarView(), false);
}

void MyCarCamera::SwitchToRear(int direction)
{
    lastDirection = direction;
    hasLookedUp = false;
    if (!ReverseCameraActive) return;
    if (direction == -1) StartRoutine(WatchWayBackLater());
    if (direction == 1 && currentCarView == CarViews::REAR) ChangeCamera(LastCarView(), false);
}

void MyCarCamera::SwitchToInclined(int inclinedState)
{
    log::Debug("Vehicle is {}", inclinedState == 1 ? "inclined" : "normal");
}

// Not at once: touching the reverse gear for a moment keeps the view.
Routine MyCarCamera::WatchWayBackLater()
{
    using enum CarViews;
    co_await RealSeconds(1);
    if (lastDirection == -1 && (currentCarView == DEFAULT || currentCarView == ATTACHED)) WatchWayBack();
}

// In an upright window, ceiling and dashboard would fill the picture, and the street a strip between them.
void MyCarCamera::LeanForward()
{
    constexpr float ToWheel = 0.37f; // metres that are left: the hands stay in the picture
    if (!_myCar || !_myCar->interiorPoint || !_myCar->steeringWheel) return;
    Object& eyes = *_myCar->interiorPoint;
    const float room = _myCar->Owner().ToLocal(_myCar->steeringWheel->Position()).z -
                       _myCar->Owner().ToLocal(eyes.Position()).z + leans - ToWheel;
    const float next = screen::IsUpright() ? std::max(room, 0.0f) : 0;
    eyes.SetLocalPosition(eyes.LocalPosition() + Forward * (next - std::exchange(leans, next)));
}

// Whoever has backed off and waits has to see what is ahead, such as the people that he lets cross. One who parks in reverse looks
// on, and so does one who has shifted to reverse by hand.
void MyCarCamera::OnFrame()
{
    LeanForward();
    constexpr float Rest = 1.5f, Touch = 0.6f; // seconds
    constexpr float Still = 1;                 // as the speedometer shows it
    if (lastDirection != -1 || !BackingUp || !myactiveCar || myactiveCar->manualGearDrive) return;
    const bool watches = currentVCam == BackingUp, rests = myactiveCar->speed < Still && myactiveCar->accelBack == 0;
    const bool looksUp = hasLookedUp && (currentCarView == CarViews::DEFAULT || currentCarView == CarViews::ATTACHED);
    const bool isUnlike = watches ? rests && !IsGoalBehind() : looksUp && !rests;
    unlike = isUnlike ? unlike + time::Delta() : 0;
    if (unlike < (watches ? Rest : Touch)) return;
    unlike = 0;
    hasLookedUp = watches;
    watches ? ChangeCamera(LastCarView(), false) : WatchWayBack();
}

bool MyCarCamera::IsGoalBehind() const
{
    const auto level = LevelController::Instance();
    return level && level->currentParkingspot &&
           myactiveCar->Owner().ToLocal(level->currentParkingspot->Position()).z < 0;
}

Routine MyCarCamera::StartActiveCamera()
{
    co_await Seconds(1);
    if (!std::exchange(isRestored, true)) ChangeCamera(LastCarView(), false);
    co_await EndOfFrame();
    co_await Until([this] {
        return !cameraController || !currentVCam ||
               (!cameraController->IsBlending() && cameraController->IsLive(*currentVCam));
    });
}

CarViews MyCarCamera::LastCarView() const { return LastView(Owner()); }

// Looking back and looking from above are for a moment only: the next level doesn't begin with them.
void MyCarCamera::SetLastCarView(CarViews view) const
{
    if (view != CarViews::REAR && view != CarViews::TOP) LastView(Owner()) = view;
}

const MyCarCamera::CameraView* MyCarCamera::Usable(CarViews view) const
{
    const auto found = std::ranges::find_if(
        MyGameCameras, [&](const CameraView& each) { return each.CarView == view && each.isActive(); });
    return found == MyGameCameras.end() ? nullptr : &*found;
}

bool MyCarCamera::HasView(CarViews view) const
{
    return std::ranges::count(MyGameCameras, view, &CameraView::CarView) > 0;
}

VirtualCamera* MyCarCamera::TopCamera() const
{
    return MyGameCameras.empty() ? nullptr : MyGameCameras.back().GameCamera;
}

Camera* MyCarCamera::RenderCamera() const { return cameraController ? cameraController->Get<Camera>() : nullptr; }
