#include "older/city/city_gate.h"

#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "older/city/city_parts.h"

SCENE_FIELDS(CityGate, levelToLoad, levelToUnload, isTrigger, isTriggered, tunnelLoaded, texts, instantGameOver, used,
             msg1, msg2, loader, commonSceneName)
SCENE_FIELDS(LoadITS, ITSSceneName)
SCENE_FIELDS(LoadSceneAnimEvent)
SCENE_OPERATIONS(LoadSceneAnimEvent, NameScene, NameAdditiveScene, LoadScene, LoadSceneAdditive)

namespace
{

constexpr const char* Cover = "Loader"; // what the player sees meanwhile

void ChangePart(const std::string& load, const std::string& unload)
{
    if (scenes::IsLoaded(unload)) scenes::Unload(unload);
    AddCityPart(load);
}

// Without an owner: the gate may go with its own part.
Routine DriveThrough(std::string load, std::string unload)
{
    co_await RealSeconds(0.3f);
    const bool isCovered =
        !load.empty() && !scenes::IsLoaded(load) && !scenes::IsLoaded(Cover) && scenes::Exists(Cover);
    if (isCovered) scenes::Add(Cover);
    co_await RealSeconds(0.7f);
    ChangePart(load, unload);
    co_await RealSeconds(0.8f);
    if (isCovered) scenes::Unload(Cover);
}

}

void CityGate::OnTriggerEnter(Collider& other)
{
    if (other.Owner().HasTag("Car")) Detach(DriveThrough(levelToLoad, levelToUnload));
}

void CityGate::OnTriggerExit(Collider& other)
{
    if (!other.Owner().HasTag("Car")) return;
    const Object* parent = Owner().Parent();
    CityGate* gate = !isTrigger ? this : parent ? parent->Get<CityGate>() : nullptr;
    if (gate) gate->isTriggered = false;
}

void CityGate::OnFrame()
{
    if (!app::IsDevelopmentEditor()) return;
    if (input::WasKeyPressed("H"))
    {
        if (scenes::IsLoaded("roadsignsnight")) scenes::Unload("roadsignsnight");
        scenes::SetActive(levelToLoad);
    }
    if (input::Touches().size() == 4 && !std::exchange(tunnelLoaded, true)) ChangePart(levelToLoad, levelToUnload);
}

void LoadITS::OnCreate()
{
    if (!ITSSceneName.empty()) scenes::Add(ITSSceneName);
}

void LoadSceneAnimEvent::LoadScene() { scenes::Load(KRVGameConstants::SceneNameToLoadFromPause); }

void LoadSceneAnimEvent::LoadSceneAdditive()
{
    LoadScene();
    scenes::Add(KRVGameConstants::AdditveSceneName);
}
