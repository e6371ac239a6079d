#include "freedrive/free_drive_character_manager.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "vehicle/characters/car_seats.h"

SCENE_FIELDS(UICharcterData, CharacterName, CharcterRef)
SCENE_FIELDS(Passengers, passengers)
SCENE_FIELDS(FreeDriveCharacterManager, AllCharctersList, passengersAndroid, UICharcterList, ActiveCharcterHeader,
             DeActiveCharcterHeader)
SCENE_NEEDS(FreeDriveCharacterManager, ActiveCharcterHeader, DeActiveCharcterHeader)

static CharacterName NameOf(const Ref<MainCharacter>& passenger) { return passenger->CharacterData.CharacterName; }

VehicleSide ParkedBehaviour::SideOfCar() const
{
    const bool isRight = (CharcterSide == VehicleSide::RIGHT) == (ParkedDirection == ::ParkedDirection::Stright);
    const auto* seats = CarSeats::OfPlayer();
    return isRight || (seats && !seats->HasDoorBehindDriver()) ? VehicleSide::RIGHT : VehicleSide::LEFT;
}

Ref<FreeDriveCharacterManager> FreeDriveCharacterManager::Instance()
{
    return dynamic_cast<FreeDriveCharacterManager*>(FreeDrivePassengers::Instance().Get());
}

void FreeDriveCharacterManager::OnCreate()
{
    FreeDrivePassengers::OnCreate();
    if (passengersAndroid) AllCharctersList = passengersAndroid->passengers;
}

void FreeDriveCharacterManager::SetPickUpBehaviour(ParkedBehaviour value)
{
    pickUpBehaviour = value;
    ReSetVechicleSide();
}

void FreeDriveCharacterManager::ReSetVechicleSide() { StartVehicleSide = pickUpBehaviour.SideOfCar(); }

void FreeDriveCharacterManager::SetDropBehaviour(ParkedBehaviour value)
{
    dropBehaviour = value;
    StartVehicleSide = value.SideOfCar();
}

// ---- Those in use, and those put away

void FreeDriveCharacterManager::PutAway(MainCharacter& character)
{
    character.ResetAnimators(); // its seat in the car is free again
    character.Hide();
    character.ResetParent(DeActiveCharcterHeader);
}

void FreeDriveCharacterManager::ReSet()
{
    help.Stop(); // else it would seat the next one who asks
    CurrentCharacter = nullptr;
    FreeCharcterPool.insert(FreeCharcterPool.end(), ActiveCharcterPool.begin(), ActiveCharcterPool.end());
    ActiveCharcterPool.clear();
    for (const auto& character : FreeCharcterPool) PutAway(*character);
}

void FreeDriveCharacterManager::Refresh()
{
    if (!CurrentCharacter) return;
    CurrentCharacter->ResetParent(ActiveCharcterHeader);
    CurrentCharacter->Refresh();
}

Ref<MainCharacter> FreeDriveCharacterManager::PopFromFreePool(CharacterName name)
{
    const auto free = std::ranges::find(FreeCharcterPool, name, NameOf);
    if (free != FreeCharcterPool.end())
    {
        const Ref<MainCharacter> character = *free;
        FreeCharcterPool.erase(free);
        ActiveCharcterPool.push_back(character);
        character->ResetParent(ActiveCharcterHeader);
        character->Show();
        return character;
    }
    const auto found = std::ranges::find(AllCharctersList, name, NameOf);
    if (found == AllCharctersList.end())
    {
        log::Error("Programmer Pls Check! No Charcters attached to the all charcter list");
        return nullptr;
    }
    ActiveCharcterPool.push_back(Instantiate((*found)->Owner(), ActiveCharcterHeader).Get<MainCharacter>());
    return ActiveCharcterPool.back();
}

void FreeDriveCharacterManager::FreeCharcter(MainCharacter& character)
{
    if (!std::erase(ActiveCharcterPool, &character)) return;
    PutAway(character);
    FreeCharcterPool.push_back(&character);
}

// ---- A ride

void FreeDriveCharacterManager::AcceptCustomer()
{
    if (!CurrentCharacter) return;
    const auto waiting = ActiveCharcterPool;
    for (const auto& character : waiting)
        if (character != CurrentCharacter) FreeCharcter(*character);
    CurrentCharacter->StartGetIn();
    help.Stop();
    help = StartRoutine(HelpIn());
}

// A passenger who can't find the door doesn't hold up the player for good.
static constexpr float MostForADoor = 12; // seconds: once around a lorry

Routine FreeDriveCharacterManager::HelpIn()
{
    co_await Seconds(MostForADoor);
    if (!CurrentCharacter) co_return;
    CurrentCharacter->SitDown();
    GetInAnimationComplete();
}

Routine FreeDriveCharacterManager::HelpOut()
{
    co_await Seconds(MostForADoor);
    GetOutAnimationComplete();
}

void FreeDriveCharacterManager::GetInAnimationComplete()
{
    if (!CurrentCharacter) return;
    help.Stop();
    CurrentCharacter->GetInAnimationComplete();
    OnGetInAnimationComplete();
}

void FreeDriveCharacterManager::DropCustomer()
{
    const bool isSameSide = pickUpBehaviour.SideOfCar() == dropBehaviour.SideOfCar();
    if (!CurrentCharacter) return;
    CurrentCharacter->StartGetOut(isSameSide ? 0 : 180);
    help.Stop();
    help = StartRoutine(HelpOut());
}

void FreeDriveCharacterManager::GetOutAnimationComplete()
{
    if (!CurrentCharacter) return;
    StopRoutines(); // each of its animators tells
    StartRoutine(EndRide());
}

Routine FreeDriveCharacterManager::EndRide()
{
    co_await Seconds(2);
    OnGetOutAnimationComplete();
    if (!CurrentCharacter) co_return;
    CurrentCharacter->ResetParent(ActiveCharcterHeader);
    if (std::erase(ActiveCharcterPool, CurrentCharacter)) FreeCharcterPool.push_back(CurrentCharacter);
}

Ref<Sprite> FreeDriveCharacterManager::GetCharacterSprite() const
{
    const auto pictureOf = [this](CharacterName name) {
        const auto found = std::ranges::find(UICharcterList, name, &UICharcterData::CharacterName);
        return found == UICharcterList.end() ? Ref<Sprite>() : found->CharcterRef;
    };
    const auto picture = CurrentCharacter ? pictureOf(CurrentCharacter->CharacterData.CharacterName) : nullptr;
    return picture ? picture : pictureOf(CharacterName::None);
}
