#include "freedrive/pass/adjust_position.h"

#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "guidance/minimap/minimap_ui_handler.h"

SCENE_FIELDS(AdjustPosition, SpawnPositions, ftueTransform, posy)

Object* AdjustPosition::GetRandomSpawnPoint() const
{
    const auto places = SpawnPositions ? SpawnPositions->Children() : std::vector<Object*>();
    return places.empty() ? nullptr : random::Pick(places);
}

void AdjustPosition::OnCreate()
{
    const bool isFirst = ftueTransform && !minimap_onBoarding.IsSet();
    const Object* place = isFirst ? ftueTransform.Get() : GetRandomSpawnPoint();
    if (place) Owner().SetPlace(place->Position() + Up * posy, place->Rotation());
}
