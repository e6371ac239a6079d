// The passengers of this lesson, and how it begins: they stand beside the car and get in, they sit in it already, or
// they wait at the first parking goal. One stands in the scene of each lesson with passengers.
#pragma once

#include "engine/render/texture.h"
#include "vehicle/characters/vehicle_character_settings.h"
#include "vehicle/characters/vehicle_side.h"

class PSCharacterAnimationSettings;

class CharacterManager : public Newest<CharacterManager>
{
    COMPONENT(CharacterManager)

public:
    Ref<Object> InGameCharacter; // the template of the group
    VehicleSide StartVehicleSide = VehicleSide::LEFT;
    bool isCharacterVisibleatStart = true;
    bool isCharacterAlreadyInside = false; // counts where they can't be seen at the start
    std::vector<Ref<Texture>> CharacterSprites;

    Ref<PSCharacterAnimationSettings> currentSettingsFromParking; // of the goal that the trip leads to
    Ref<VehicleCharacterSettings> vehicleCharacterSettings;       // of the player's car

    void CheckForCharacterAnimation();            // the lesson begins
    Ref<Texture> GetCharacterSprite(int f) const; // the first one where there are fewer
    Ref<Texture> GetRandomCharacterSprite() const;

private:
    void OnStart() override;
    void FindCar();
};
