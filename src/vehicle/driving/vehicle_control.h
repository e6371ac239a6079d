// Drives a car: turns pedals, steering and handbrake into the torques and angles of its four wheels, changes its gears,
// switches its lamps and lets it be heard.
//
// Stands on the car's object beside its RigidBody. The wheel models of the template get their WheelColliders
// when the car is made. All happens in the physics step, in the order of OnFixedStep.
#pragma once

#include "engine/core/event.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/wheel_collider.h"
#include "engine/render/mesh_renderer.h"
#include "vehicle/driving/car_settings.h"

#include <array>

class VehicleControl : public Component
{
    COMPONENT(VehicleControl)

public:
    CarWheels carWheels;
    CarSetting carSetting;
    CarLights carLights;
    CarSounds carSounds;
    CarParticles carParticles;
    std::vector<Ref<Object>> secondaryWheels; // models of further axles
    bool secondarywheelFollowFront = false;   // they steer too

    // ---- The pedals and the steering; held until they are told otherwise

    void CarAccelForward(float amount);                   // 0..1
    void CarAccelBack(float amount);                      // 0 released, -1 pressed; reverses once the car stands
    void CarSteer(float amount) { steerAmount = amount; } // -1 left .. 1 right
    void CarHandBrake(bool on) { brake = on; }
    void CarShift(bool on) { shift = on; } // more power, as long as the reserve lasts
    // The player's lever between driving and reversing, where UpdateManualDrive finds that there is one.
    void ReverGearOn(bool on);
    void UpdateManualDrive();

    float steerPace = 1; // how fast the wheels follow that, as a share of the usual: the player's setting
    // The steering at which the car as fast as now pulls to the side that hard: 0..1, for metres per second squared.
    float SteerFor(float pull) const;

    void StopVehicle(); // at once, and holds it
    void StartVehicle();
    void MoveVehicleToPosition(Vector3 position); // of a stopped car: pushes what stands in its way
    void ShiftUp();
    void ShiftDown();

    bool activeControl = false; // else all controls are let go
    float speed = 0;            // as the speedometer shows it, see speed.h
    float steer = 0;            // as the wheels have it
    float accel = 0;            // below 0: braking, or asking for reverse
    bool brake = false;         // the handbrake
    bool shift = false;
    float steerAmount = 0, accelFwd = 0, accelBack = 0;
    bool isGasOn() const { return accelFwd > 0; }
    int maxSpeed = 100; // as the catalogue promises it; the level sets it

    int currentGear = 0;     // of CarSetting::gears
    bool NeutralGear = true; // then the first one is neutral, not reverse
    bool manualGearDrive = false, reverseGearActive = false;
    bool isShifting = false;    // for a moment
    bool Backward = false;      // rolling in reverse gear
    bool IsHeldByBrake() const; // by a foot that has stayed on it since the car came to rest
    float motorRPM = 0, wantedRPM = 0;
    // Parts of the full torque, one for each band of so many revolutions a minute.
    std::vector<float> efficiencyTable{0.6f, 0.65f, 0.7f, 0.75f, 0.8f, 0.85f, 0.9f,  1,    1,    0.95f, 0.8f,
                                       0.7f, 0.6f,  0.5f, 0.45f, 0.4f, 0.36f, 0.33f, 0.3f, 0.2f, 0.1f,  0.05f};
    float efficiencyTableStep = 250;
    float curTorque = 100, powerShift = 100; // the torque factor in use; the reserve, 0..100
    float slip = 0.01f;                      // of the tyres; divides their grip, and is never 0
    float slip2 = 0;                         // the same for a while after another car's hit
    Ref<RigidBody> myRigidbody;

    struct WheelComponent
    {
        Ref<Object> wheel;
        Ref<WheelCollider> collider;
        Vector3 startPos;                  // of the collider
        float rotation = 0, rotation2 = 0; // of the model: spin and steering, degrees
        float maxSteer = 0;                // degrees
        bool drive = false, isRear = false;
        Ref<ParticleEmitter> dust; // from the first touch of the ground on
        Ref<AudioSource> tyre;
    };
    std::array<WheelComponent, 4> wheels; // front right, front left, back right, back left

    // ---- The lamps: objects that are active while they shine (vehicle_lamps.cpp)

    void ToggleUpperDipper(); // off, low beam, high beam, off
    void HeadlightsOn(bool on);
    void Headlights(bool on); // the same in half a second, when the car's own start is over
    void SetTailLights(bool on);
    void SetReverseLights(bool on);
    void StartRightBlinker(bool start);
    void StartLeftBlinker(bool start);
    void UpdateNightBrakeLights(); // their mesh shows its material of the night from now on

    std::vector<Ref<Object>> headLights; // the high beam
    Ref<Object> dipperLights;            // the low beam
    std::vector<Ref<Object>> brakeLightsObj, reverseLights, rightBlinker, leftBlinker;
    enum class Beam { Off, Low, High };
    Beam isUpperHeadlight = Beam::Off;    // what the driver has chosen
    Beam ShiningBeam() const;             // by night the high beam shines until he chooses
    static inline Event<Beam> beamChosen; // by the driver
    double dimmedAt = -1000;              // seconds, at night
    bool isRightBlinkerOn = false, isLeftBlinkerOn = false;
    static bool IsOnShow(); // in a garage or on a screen, where no level runs
    Ref<MeshRenderer> brakeLightMat;
    Ref<Material> brakeLightMaterial;

    // ---- The sounds (vehicle_sounds.cpp)

    void CarCrashed();
    static bool IsEngineOn(); // the player has turned the key; a drive without lessons has none

    float initialPitch = 1.2f; // what the engine's loops rise by until it shifts
    float ShiftTimeValue = 2;  // tenths of the steps in which a change of gear is heard

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnFixedStep() override;
    void OnFrame() override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnCollisionStay(const Collision& collision) override;

    void MakeWheel(WheelComponent& wheel);
    void ReadControls();
    void SlowInBend(bool isWatching);
    void ChangeGears();
    void ChangeGearsBySpeed();
    void LeaveReverse();
    void EndShift(float pause);
    Routine ChangingGear();
    bool IsReverseSelected() const { return manualGearDrive && reverseGearActive; }

    void TurnSecondaryWheels();

    // vehicle_wheels.cpp
    void MeasureSpeed();
    void Brake(WheelComponent& wheel);
    void ShiftWithPower();
    void ShowWheel(WheelComponent& wheel);
    void Drive(WheelComponent& wheel, float efficiency);
    float LockShare() const;

    Routine HeadLightStatus(bool on);
    void LightForTheHour();
    void SwitchLamps();
    void MakeDust(WheelComponent& wheel);
    void WhirlUpDust(WheelComponent& wheel, const WheelHit& hit);
    void SoundEngine();

    float pedals = 0; // where they are: -1 the brake, 1 the gas. The gearbox makes accel of it
    float lastSpeed = -10;
    bool asksForReverse = false; // the brake pedal, when pressed: the car stood still before
    float brakesFor = 0;         // seconds
    bool meansReverse = false;   // has been in reverse gear on purpose, and stays there until there is gas
    float shiftDelay = 0;        // seconds since the scene was loaded, before which no gear changes
    bool shifmotor = false;      // a power shift may begin
    float w_rotate = 0;          // the turn that the models of locked wheels keep
    Vector3 steerCurAngle;       // of the steering wheel at rest
    bool isNight = false;

    float Pitch = 1, PitchDelay = 0;                     // of the engine's loops, now and a step before
    float idleVolume = 0, lowVolume = 0, highVolume = 0; // 0..1, at the player's full volume
    float shiftTime = 0;
};
