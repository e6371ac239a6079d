// A passenger of free drive: waits at a pick-up point with an eye on the car's door, rides along, and gets out at the
// end of the ride. The FreeDriveCharacterManager tells each passenger what to do.
//
// Its child, the person, has the animator and the QPTScripts::CharacterToggleMesh.
#pragma once

#include "engine/animation/animator.h"
#include "vehicle/characters/character_name.h"
#include "vehicle/characters/vehicle_character_settings.h"

namespace QPTScripts
{
class CharacterToggleMesh;
}

struct CharcterData
{
    ::CharacterName CharacterName = ::CharacterName::None;
};

class MainCharacter : public Component
{
    COMPONENT(MainCharacter)

public:
    CharcterData CharacterData;
    Ref<QPTScripts::CharacterToggleMesh> CharacterToggleMesh;
    std::vector<Ref<Animator>> CharacterAnimators;
    bool isWaitingAtPark = false; // looks at the car's door

    void Init(Vector3 initPos); // in the world; there it waits
    void Refresh();             // back to that place
    void Show();
    void Hide();
    void ResetAnimators();
    void ResetParent(Object* parent) { Owner().SetParent(parent); }

    void StartGetIn();
    void StartGetOut(float rotationAngle); // 180 where it leaves by the other side of the car
    void SitDown();                        // without a walk to the door
    void GetInAnimationComplete();

    Vector3 ExitPositonFromParking() const; // beside the door, in the car's space

private:
    void OnFrame() override;
    Routine GetIn(float delay);
    Routine GetOut();

    Ref<VehicleCharacterSettings> vehicleCharacterSettings; // of the player's car
    Vector3 InitalPos{0};
};
