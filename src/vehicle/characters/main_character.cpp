#include "vehicle/characters/main_character.h"

#include "engine/core/field_types.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/characters/car_seats.h"
#include "vehicle/characters/character_toggle_mesh.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(CharcterData, CharacterName)
SCENE_FIELDS(MainCharacter, CharacterData, CharacterToggleMesh, CharacterAnimators)
SCENE_NEEDS(MainCharacter, CharacterToggleMesh)

void MainCharacter::Init(Vector3 initPos)
{
    isWaitingAtPark = true;
    Owner().SetPlace(initPos, Quaternion(1, 0, 0, 0));
    CharacterToggleMesh->ReSetPosition(); // its last ride has left it elsewhere
    Show();
    ResetAnimators();
    InitalPos = initPos;
    const auto level = LevelController::Instance();
    vehicleCharacterSettings = level && level->myCar ? level->myCar->Get<VehicleCharacterSettings>() : nullptr;
}

void MainCharacter::Refresh()
{
    isWaitingAtPark = true;
    Owner().SetLocalPosition(InitalPos);
    Owner().SetLocalRotation(Quaternion(1, 0, 0, 0));
    CharacterToggleMesh->ReSetPosition();
    Show();
    ResetAnimators();
}

void MainCharacter::Show() { CharacterToggleMesh->Show(); }

void MainCharacter::Hide() { CharacterToggleMesh->Hide(); }

void MainCharacter::ResetAnimators()
{
    for (const auto& animator : CharacterAnimators)
    {
        animator->SetBool("Enter", false);
        animator->SetBool("GetOut", false);
        animator->SetFloat("Speed", 1);
        animator->Rewind();
        if (auto* seats = CarSeats::OfPlayer()) seats->Leave(*animator);
    }
}

void MainCharacter::OnFrame()
{
    if (!isWaitingAtPark || !vehicleCharacterSettings) return;
    const Vector3 door = vehicleCharacterSettings->DoorWorldPos();
    for (const auto& animator : CharacterAnimators)
        animator->Owner().LookAt({door.x, animator->Owner().Position().y, door.z});
}

// ---- getting in and out

// The camera goes above the car until the free drive takes it back.
static void LookFromAbove()
{
    if (const auto cameras = MyCarCamera::Instance()) cameras->ChangeCamera(CarViews::TOP, false);
}

void MainCharacter::StartGetIn()
{
    LookFromAbove();
    StartRoutine(GetIn(0.5f));
}

Routine MainCharacter::GetIn(float delay)
{
    isWaitingAtPark = true;
    co_await Seconds(delay);
    ResetParent(&vehicleCharacterSettings->Owner());
    for (const auto& animator : CharacterAnimators)
    {
        if (!animator->Owner().IsActive()) continue;
        animator->SetBool("Enter", false);
        animator->SetTrigger("EnterCar");
        animator->SetFloat("Speed", 0.2f);
    }
    isWaitingAtPark = false;
}

void MainCharacter::SitDown()
{
    ResetAnimators();
    CharacterToggleMesh->ToggleCharacter(false);
    auto* seats = CarSeats::OfPlayer();
    if (!seats) return;
    for (const auto& animator : CharacterAnimators)
        if (seats->SeatOf(*animator, true)) seats->Sit(*animator);
}

void MainCharacter::GetInAnimationComplete() { Owner().SetLocalRotation(Quaternion(1, 0, 0, 0)); }

Vector3 MainCharacter::ExitPositonFromParking() const { return vehicleCharacterSettings->DoorPos() + Vector3(0.1f); }

void MainCharacter::StartGetOut(float rotationAngle)
{
    CharacterToggleMesh->ReSetPosition();
    Owner().SetLocalPosition(ExitPositonFromParking());
    CharacterToggleMesh->ReSetRotation(rotationAngle);
    LookFromAbove();
    StartRoutine(GetOut());
}

Routine MainCharacter::GetOut()
{
    co_await Seconds(0.2f);
    for (size_t i = 0; i < CharacterAnimators.size(); ++i)
    {
        if (!CharacterAnimators[i]->Owner().IsActive()) continue;
        co_await Seconds(0.3f);
        CharacterAnimators[i]->SetBool("GetOut", true);
    }
}
