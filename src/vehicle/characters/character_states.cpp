/*
 * Turns moments of a person's animation into calls to the game. Coming near the car sets "Enter",
 * leaving the getting-in state hides the walker, and entering the getting-out state shows the
 * person again. In career mode the news goes to the lesson's group, in free drive to
 * FreeDrivePassengers.
 */
#include "vehicle/characters/character_states.h"

#include "core/state/progress.h"
#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "vehicle/characters/character_toggle_mesh.h"
#include "vehicle/characters/free_drive_passengers.h"
#include "vehicle/characters/in_game_character_settings.h"
#include "vehicle/characters/vehicle_character_settings.h"

using namespace KRVGameConstants;

SCENE_FIELDS(CharacterGettingIn)
SCENE_FIELDS(CharacterGettingOut)
SCENE_FIELDS(CharacterEntryTrigger, _doormaxdist)

static void Show(const Animator& person, bool on)
{
    if (auto* meshes = person.Get<QPTScripts::CharacterToggleMesh>()) meshes->ToggleCharacter(on);
}

void CharacterEntryTrigger::OnUpdate(Animator& person)
{
    const auto car = VehicleCharacterSettings::Instance();
    if (!car) return;
    const float distance = glm::distance(person.Owner().Position(), car->DoorWorldPos());
    log::Debug("Entering into car :{}", distance);
    // Either is enough: being closer than the limit to the car's door point, or "AtDoor", which
    // the walk to a seat sets.
    if (distance >= _doormaxdist && !person.GetBool("AtDoor")) return; // the seat's door may be on the other side
    log::Debug("Enterd into car");
    person.SetBool("Enter", true);
}

void CharacterGettingIn::OnExit(Animator& person)
{
    if (chapterMode == ChapterMode::Career)
    {
        Show(person, false);
        const auto car = VehicleCharacterSettings::Instance();
        if (car && car->_characterManager) car->_characterManager->GettingIn();
        InGameCharacterSettings::gotIn();
    }
    if (drive::IsFree())
    {
        Show(person, false);
        if (const auto passengers = FreeDrivePassengers::Instance()) passengers->GetInAnimationComplete();
    }
}

void CharacterGettingOut::OnEnter(Animator& person)
{
    if (chapterMode == ChapterMode::Career)
    {
        Show(person, true);
        const auto car = VehicleCharacterSettings::Instance();
        if (!car || !car->_characterManager) return;
        InGameCharacterSettings& group = *car->_characterManager;
        // The group hears of it once, when the last of those leaving begins. With Leaving() at 2,
        // the first person raises the count to 1 and returns; the second reaches 2, resets it for
        // the next stop and reports.
        if (++count < group.Leaving()) return;
        count = 0;
        group.GettingOut();
    }
    if (drive::IsFree())
    {
        Show(person, true);
        if (const auto passengers = FreeDrivePassengers::Instance()) passengers->GetOutAnimationComplete();
    }
}
