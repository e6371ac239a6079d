// The rig around a car: its parts by name, its horn, the tick of its blinkers and the needles of its dashboard.
// Stands beside the VehicleControl; in a level it also leaves rubber on the road, and names the cameras that follow it.
#pragma once

#include "engine/audio/audio.h"
#include "engine/core/event.h"
#include "engine/render/mesh_renderer.h"
#include "framework/game/newest.h"
#include "vehicle/driving/vehicle_control.h"

class Cars : public Oldest<Cars>
{
    COMPONENT(Cars)

public:
    std::string carName; // its id in the catalogue
    Ref<VehicleControl> myCar;
    bool isAutorizedVehicle = false;   // may drive and park where others may not
    bool isHeavyVehicle = false;       // counts as more than one person where lanes ask for that
    bool isClearSightRequired = false; // what stands between it and the camera fades

    // ---- The parts; each may be missing

    Ref<Object> interiorPoint, interiorPoint2; // where cameras look out: the driver's eyes, and the bonnet
    Ref<Object> interior;                      // shown to the camera inside only
    std::vector<Ref<Object>> ToHide;           // and these to all others
    Ref<Object> steeringWheel;
    Ref<Object> speedometer, tacometer;          // needles
    Ref<MeshRenderer> body, leftDoor, rightDoor; // a car without doors of their own paints its body alone
    Ref<Object> SkidMarksPrefab;                 // a template with SkidMarks
    float SkidMarkWidth = 0.2f;                  // metres
    Ref<Sound> horn;                             // none: that of all cars
    Ref<Sound> ignition;                         // as the engine starts

    // Templates: the views of the level, and what goes with them in a race.
    std::string _gameCameraRig = "CAMERA_SET_INGAME", CenimaticCameraRig = "CarCameraSetup_Cinematic";
    static inline Event<const Cars&> enteredLevel; // for the cameras, which load them

    void SetupForInteriorMode(bool on);

    // ---- What others on the road hear

    void Honk();
    Event<> honked;
    void StartBlinker(); // ticks until StopBlinker; the lamps are the VehicleControl's
    void StopBlinker();
    void PlayBlinkerAudio();

    Ref<AudioSource> honk, blinkerAudio;           // in a level
    static inline Ref<Sound> honkAudio, blipAudio; // of all cars; the game's AudioManager brings them

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

    void EnableSkidmarks();
    void UpdateGuages();
    AudioSource& AddSource();

    bool wasEngineOn = true;
};
