// How people get into this car and out of it: where they stand beside it, where its door is, and the group that rides
// along in a lesson. Stands on the car's object.
#pragma once

#include "core/state/modes.h"
#include "engine/core/math.h"
#include "framework/game/newest.h"

struct DynamicCarProperties;
class InGameCharacterSettings;

class VehicleCharacterSettings : public Newest<VehicleCharacterSettings>
{
    COMPONENT(VehicleCharacterSettings)

public:
    // Of the player's car; where nobody drives, of the newest one. Cars that only show in a picture have them too.
    static Ref<VehicleCharacterSettings> Instance();

    // ---- Places in the car's space, metres

    Vector3 initialPos{2.2f, 1, 0}; // above the point where the first one stands, on the right of the car
    float distanceToDoor = 1.2f;    // from there, sideways

    Vector3 InitialPos() const; // on the ground, on the side where people wait
    // In free drive, the camera above the car turns to it.
    Vector3 DoorPos() const;
    Vector3 DoorWorldPos() const { return Owner().ToWorld(DoorPos()); }

    // ---- The car's body, for showing the car

    Bounds vehicleBound;                                                                    // in the world
    float VehicleAspect() const { return vehicleBound.extents.z / vehicleBound.extents.y; } // length by height

    // The car's record in the catalogue; an empty one for a car that is not there.
    std::shared_ptr<DynamicCarProperties> VehicleData() const;
    std::shared_ptr<DynamicCarProperties> VehicleDataLevelEnd() const; // whatever the letters' case

    // ---- The people of a lesson. Its scene calls these, the first one before all others

    void InstantiateCharacterInGame();
    void StartCharacterEntryAnim(bool iscamera, float delayAnim); // from beside the car
    void StartCharacterParkingEntryAnim();                        // from a parking goal
    void StartCharacterExitAnim();                                // out, at a parking goal
    void CheckAfterAnim(); // they are out: the lesson is over, or the drive goes on

    Ref<InGameCharacterSettings> _characterManager;

private:
    void OnCreate() override;
    void OnStart() override;
    void MeasureBody();
    Routine CheckAfterAnimationEnd();
};
