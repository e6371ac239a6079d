#include "older/city/city_parts.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "rules/player_car.h"

SCENE_FIELDS(SeamlessLevelManager, createCity, createRoadSigns, destroyCity, destroyRoadSigns, isFade)
SCENE_OPERATIONS(SeamlessLevelManager, DestroyCity, DestroyRoadSigns)
SCENE_FIELDS(freeDriveRoadsignsDisable)

namespace
{
constexpr const char* City = "cityday";

// Its object tells whether it is there.
void Bring(const char* object, const char* scene)
{
    if (!FindObject(object) && !scenes::IsLoaded(scene)) scenes::Add(scene);
}
void TakeAway(const char* scene)
{
    if (scenes::IsLoaded(scene)) scenes::Unload(scene);
}
}

void SeamlessLevelManager::OnStart()
{
    if (scenes::Exists("HS_TunnelPart")) Bring("HS_Tunnel_Part", "HS_TunnelPart");
}

void SeamlessLevelManager::OnTriggerEnter(Collider& other)
{
    constexpr float Later = 2; // seconds
    if (!IsPlayerCar(other)) return;
    if (isFade) return void(scenes::Load(City));
    if (createCity) Bring("City", City);
    if (createRoadSigns) Bring("RoadSigns", "roadsigns");
    if (destroyCity) CallLater("DestroyCity", Later);
    if (destroyRoadSigns) CallLater("DestroyRoadSigns", Later);
}

void SeamlessLevelManager::DestroyCity() { TakeAway(City); }
void SeamlessLevelManager::DestroyRoadSigns() { TakeAway("Roadsign_City"); }

void freeDriveRoadsignsDisable::OnStart()
{
    if (KRVGameConstants::chapterMode == ChapterMode::FreeDrive) Owner().SetActive(false);
}
