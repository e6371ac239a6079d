// The passengers of free drive: those at the kerb, the one in the car, and those that are put away until they are needed again.
#pragma once

#include "engine/core/assets.h"
#include "engine/ui/sprite.h"
#include "vehicle/characters/free_drive_passengers.h"
#include "vehicle/characters/main_character.h"

struct UICharcterData
{
    ::CharacterName CharacterName = ::CharacterName::None;
    Ref<Sprite> CharcterRef;
};

enum class ParkedDirection { Stright, Opposite }; // as the lane runs, or against it

// How the car stands at a spot.
struct ParkedBehaviour
{
    VehicleSide CharcterSide = VehicleSide::RIGHT; // of the spot, where people stand
    ::ParkedDirection ParkedDirection = ::ParkedDirection::Stright;

    // Where the passenger gets in or out: at the kerb, if the car has a door for him there.
    VehicleSide SideOfCar() const;
};

// Those that several scenes share.
class Passengers : public DataAsset
{
    SCENE_CLASS(Passengers)

public:
    std::vector<Ref<MainCharacter>> passengers; // templates
};

class FreeDriveCharacterManager : public FreeDrivePassengers
{
    COMPONENT(FreeDriveCharacterManager)

public:
    std::vector<Ref<MainCharacter>> AllCharctersList;         // the templates: copied for each one that waits
    Ref<Passengers> passengersAndroid;                        // or a shared list in its place
    std::vector<UICharcterData> UICharcterList;               // their pictures; None has one too
    Ref<Object> ActiveCharcterHeader, DeActiveCharcterHeader; // the parents of those in use, and of those put away

    static Ref<FreeDriveCharacterManager> Instance();

    Ref<MainCharacter> CurrentCharacter; // asks for a ride, or rides along
    std::vector<Ref<MainCharacter>> ActiveCharcterPool, FreeCharcterPool;
    Event<> OnGetInAnimationComplete, OnGetOutAnimationComplete;

    void SetPickUpBehaviour(ParkedBehaviour value);
    void SetDropBehaviour(ParkedBehaviour value);
    void ReSetVechicleSide(); // where the current one has got in

    void ReSet();                                           // all are put away
    void Refresh();                                         // the current one waits at the kerb again
    Ref<MainCharacter> PopFromFreePool(CharacterName name); // comes to wait; none: no passenger has that name
    void FreeCharcter(MainCharacter& character);            // the wait was in vain
    void AcceptCustomer();                                  // the current one gets in
    void DropCustomer();                                    // and out
    Ref<Sprite> GetCharacterSprite() const;                 // of the current one

    void GetInAnimationComplete() override;
    void GetOutAnimationComplete() override;

private:
    void OnCreate() override;
    Routine EndRide();
    Routine HelpIn();
    Routine HelpOut();
    void PutAway(MainCharacter& character);

    ParkedBehaviour pickUpBehaviour, dropBehaviour;

    RoutineHandle help; // for getting in and out
};
