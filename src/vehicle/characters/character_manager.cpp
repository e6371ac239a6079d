/*
 * Begins a lesson by choosing between three openings: people who walk to the car and get in,
 * people who sit in it from the start, or a hidden group that is met at a parking goal. OnStart
 * looks for the car's passenger settings, and CheckForCharacterAnimation looks again if they came
 * later, creates the group if there is none, and then hands over to the settings or the group. The
 * sprite methods stand apart and read nothing but the list of pictures.
 */
#include "vehicle/characters/character_manager.h"

#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "vehicle/characters/in_game_character_settings.h"
#include "vehicle/characters/ps_character_animation_settings.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(CharacterManager, InGameCharacter, StartVehicleSide, isCharacterVisibleatStart, isCharacterAlreadyInside,
             CharacterSprites)
SCENE_NEEDS(CharacterManager, InGameCharacter)
SCENE_OPERATIONS(CharacterManager, CheckForCharacterAnimation)

void CharacterManager::OnStart()
{
    // People who stand in sight beside the car can't be in it too, so visibility wins where both
    // are set.
    if (isCharacterVisibleatStart) isCharacterAlreadyInside = false;
    FindCar();
}

void CharacterManager::FindCar()
{
    const auto level = LevelController::Instance();
    vehicleCharacterSettings = level && level->myCar
                                   ? Ref<VehicleCharacterSettings>(level->myCar->Get<VehicleCharacterSettings>())
                                   : VehicleCharacterSettings::Instance();
}

void CharacterManager::CheckForCharacterAnimation()
{
    if (!vehicleCharacterSettings) FindCar(); // it has come after the scene
    if (!vehicleCharacterSettings) return;
    if (!vehicleCharacterSettings->_characterManager) vehicleCharacterSettings->InstantiateCharacterInGame();
    if (!vehicleCharacterSettings->_characterManager) return;
    if (auto* car = vehicleCharacterSettings->Get<VehicleControl>()) car->StopVehicle(); // until a driver sits in it
    // When a lesson begins again, visible people skip the walk: they fall through to the check
    // below, which treats them as already seated.
    if (isCharacterVisibleatStart && !KRVGameConstants::BeginsAgain())
        return vehicleCharacterSettings->StartCharacterEntryAnim(true, 1);

    InGameCharacterSettings& group = *vehicleCharacterSettings->_characterManager;
    group.StartCarCamera(2);
    if (isCharacterAlreadyInside || isCharacterVisibleatStart)
        return vehicleCharacterSettings->StartCharacterEntryAnim(false, 0.3f);
    group.ToggleMesh(false);
    if (const auto level = LevelController::Instance()) level->CheckParkingSpotType(0);
}

Ref<Texture> CharacterManager::GetCharacterSprite(int f) const
{
    if (CharacterSprites.empty()) return {};
    // An index past the end gives the first picture: with three sprites, 3 gives number 0.
    return CharacterSprites[f < static_cast<int>(CharacterSprites.size()) ? f : 0];
}

Ref<Texture> CharacterManager::GetRandomCharacterSprite() const
{
    // The inner maximum keeps the range at 0..0 for an empty list, for which GetCharacterSprite
    // then answers none.
    return GetCharacterSprite(random::Int(0, std::max(0, static_cast<int>(CharacterSprites.size()) - 1)));
}
