#include "vehicle/looks/cars.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "vehicle/looks/skid_marks.h"

SCENE_FIELDS(Cars, carName, isAutorizedVehicle, isHeavyVehicle, isClearSightRequired, interiorPoint, interiorPoint2,
             interior, ToHide, steeringWheel, speedometer, tacometer, body, leftDoor, rightDoor, SkidMarksPrefab,
             SkidMarkWidth, horn, ignition, _gameCameraRig, CenimaticCameraRig)
SCENE_OPERATIONS(Cars, Honk, StartBlinker, StopBlinker, PlayBlinkerAudio, SetupForInteriorMode)

namespace
{

constexpr float TickPause = 0.5f; // seconds; the lamps change with each tick
constexpr int NeedlePause = 5;    // frames between two moves of the needles

// Degrees that a needle turns from its lowest to its highest value.
constexpr float NeedleSweep = -220, NeedleIdle = -10;
constexpr float FullSpeed = 80, FullRPM = 2000;

void Turn(Object& needle, float angle) { needle.SetLocalAngles({needle.LocalAngles().x, 0, angle}); }

}

void Cars::OnCreate()
{
    Oldest::OnCreate();
    myCar = Get<VehicleControl>();
    if (!leftDoor) leftDoor = body;
    if (!rightDoor) rightDoor = body;
}

void Cars::OnStart()
{
    if (interiorPoint2)
    {
        const Vector3 place = Owner().ToLocal(interiorPoint2->Position());
        interiorPoint2->SetPosition(Owner().ToWorld({0, place.y, place.z}));
    }
    if (interior) interior->SetActive(false);
    if (OpenScreens::Has(GameScreen::Level))
    {
        honk = AddSource();
        blinkerAudio = AddSource();
    }
    if (!OpenScreens::Has(GameScreen::Garage)) EnableSkidmarks();
    if (OpenScreens::Has(GameScreen::Level)) enteredLevel(*this);
}

AudioSource& Cars::AddSource()
{
    auto& source = Owner().Add<AudioSource>();
    source.group = "SFX";
    source.playOnEnable = false;
    return source;
}

void Cars::EnableSkidmarks()
{
    if (!SkidMarksPrefab) return;
    auto* marks = Instantiate(*SkidMarksPrefab, &Owner()).Get<SkidMarks>();
    if (!marks) return;
    marks->markWidth = SkidMarkWidth;
    for (WheelCollider* wheel : Owner().GetAllInChildren<WheelCollider>()) marks->wheels.push_back(wheel);
}

void Cars::SetupForInteriorMode(bool on)
{
    if (interior) interior->SetActive(on);
    for (const Ref<MeshRenderer>& part : {body, leftDoor, rightDoor})
        if (part) part->SetEnabled(!on);
    for (const Ref<Object>& part : ToHide)
        if (part) part->SetActive(!on);
    Object* blinkers = myCar->leftBlinker.empty() ? nullptr : myCar->leftBlinker[0]->Parent();
    if (blinkers && blinkers != &Owner()) blinkers->SetActive(!on);
}

void Cars::Honk()
{
    honked();
    if (!honk || !(horn || honkAudio)) return;
    honk->clip = horn ? horn : honkAudio;
    honk->Play();
}

void Cars::StartBlinker()
{
    if (blinkerAudio) CallEvery("PlayBlinkerAudio", TickPause, TickPause);
}

void Cars::StopBlinker() { CancelCall("PlayBlinkerAudio"); }

void Cars::PlayBlinkerAudio() { blinkerAudio->PlayOnce(blipAudio); }

void Cars::OnFrame()
{
    const bool isEngineOn = VehicleControl::IsEngineOn();
    if (isEngineOn && !wasEngineOn && honk && ignition) honk->PlayOnce(ignition);
    wasEngineOn = isEngineOn;
    if (speedometer && tacometer && time::FrameCount() % NeedlePause == 0) UpdateGuages();
}

void Cars::UpdateGuages()
{
    Turn(*speedometer, Clamp(myCar->speed / FullSpeed * NeedleSweep, NeedleSweep, 0.0f));
    Turn(*tacometer, wasEngineOn ? Clamp(myCar->motorRPM / FullRPM * NeedleSweep, NeedleSweep, NeedleIdle) : 0);
}
