// The passengers of free drive: who waits at the kerb, who rides along, and who is put away until he is needed again.
#pragma once

#include "engine/ui/sprite.h"
#include "vehicle/characters/free_drive_passengers.h"
#include "vehicle/characters/main_character.h"

#include <functional>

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

    VehicleSide SideOfCar() const;
};

class FreeDriveCharacterManager : public FreeDrivePassengers
{
    COMPONENT(FreeDriveCharacterManager)

public:
    std::vector<Ref<MainCharacter>> AllCharctersList;         // who may ask for a ride: copied for each who waits
    std::vector<UICharcterData> UICharcterList;               // their pictures; None has one too
    Ref<Object> ActiveCharcterHeader, DeActiveCharcterHeader; // the parents of those in use, and of those put away

    static Ref<FreeDriveCharacterManager> Instance();

    Ref<MainCharacter> CurrentCharacter; // who asks for a ride, or rides along
    std::vector<Ref<MainCharacter>> ActiveCharcterPool, FreeCharcterPool;
    std::function<void()> OnGetInAnimationComplete, OnGetOutAnimationComplete;

    void SetPickUpBehaviour(ParkedBehaviour value);
    void SetDropBehaviour(ParkedBehaviour value);

    void ReSet();                                           // all are put away
    void Refresh();                                         // the current one waits at the kerb again
    Ref<MainCharacter> PopFromFreePool(CharacterName name); // somebody of that name comes to wait; none: nobody has it
    void FreeCharcter(MainCharacter& character);            // he has waited in vain
    void AcceptCustomer();                                  // the current one gets in
    void DropCustomer();                                    // and out
    Ref<Sprite> GetCharacterSprite() const;                 // of the current one

    void GetInAnimationComplete() override;
    void GetOutAnimationComplete() override;

private:
    Routine EndRide();
    Routine HelpIn();
    Routine HelpOut();
    void PutAway(MainCharacter& character);

    ParkedBehaviour pickUpBehaviour, dropBehaviour;

    RoutineHandle help; // for who gets in or out
};
