#include "older/city/city_parts.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "rules/player_car.h"

SCENE_FIELDS(SeamlessLevelManager, createCity, createRoadSigns, destroyCity, destroyRoadSigns, isFade)
SCENE_OPERATIONS(SeamlessLevelManager, LoadCity, LoadRoadSigns, DestroyCity, DestroyRoadSigns)
SCENE_FIELDS(freeDriveRoadsignsDisable)

namespace
{
constexpr const char *City = "cityday", *Signs = "roadsigns";

// Its object tells whether it is there.
void Bring(const char* object, const char* scene)
{
    if (!FindObject(object)) AddCityPart(scene);
}
void TakeAway(const char* scene)
{
    if (scenes::IsLoaded(scene)) scenes::Unload(scene);
}
}

void AddCityPart(const std::string& scene)
{
    static std::vector<std::shared_ptr<SceneLoad>> coming; // a car has several colliders, and each of them enters
    std::erase_if(coming, [](const auto& load) { return load->HasEnded(); });
    if (scene.empty() || scenes::IsLoaded(scene) || std::ranges::count(coming, scene, &SceneLoad::scene)) return;
    coming.push_back(scenes::AddInBackground({scene}).front());
}

void SeamlessLevelManager::OnStart() { Bring("HS_Tunnel_Part", "HS_TunnelPart"); }

void SeamlessLevelManager::OnTriggerEnter(Collider& other)
{
    constexpr float Later = 2; // seconds
    if (!IsPlayerCar(other)) return;
    if (isFade)
    {
        scenes::Load(City);
        scenes::Add(Signs);
        return;
    }
    if (createCity) LoadCity();
    if (createRoadSigns) LoadRoadSigns();
    if (destroyCity) CallLater("DestroyCity", Later);
    if (destroyRoadSigns) CallLater("DestroyRoadSigns", Later);
}

void SeamlessLevelManager::LoadCity() { Bring("City", City); }
void SeamlessLevelManager::LoadRoadSigns() { Bring("RoadSigns", Signs); }

void SeamlessLevelManager::DestroyCity() { TakeAway(City); }

void SeamlessLevelManager::DestroyRoadSigns()
{
    TakeAway(Signs);
    TakeAway("Roadsign_City"); // an older town, which has its own
}

void freeDriveRoadsignsDisable::OnStart()
{
    if (drive::IsFree()) Owner().SetActive(false);
}
