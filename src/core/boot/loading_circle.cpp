#include "core/boot/loading_circle.h"

#include "core/boot/boot_signals.h"
#include "engine/core/field_types.h"

SCENE_FIELDS(LoadingCircle, LoadingBarFill, loadingPercentage, SceneToLoad)
SCENE_OPERATIONS(LoadingCircle, Destruct)

void LoadingCircle::GameSetup()
{
    SingletonPersistant::GameSetup();
    scenes::Loaded().Add(this, [this](Scene& scene) {
        if (scene.name == SceneToLoad) Destruct();
    });
}

void LoadingCircle::OnEnable() { StartRoutine(WaitForValues()); }

void LoadingCircle::OnStart()
{
    next = scenes::LoadInBackground({SceneToLoad}).front();
    next->allowed = false; // until the values are there, which it shows
}

// Also after an error. A service that is silent can't hold the game up.
Routine LoadingCircle::WaitForValues()
{
    constexpr float Patience = 8; // seconds
    boot::remoteValuesFetched.Add(this, [this](const std::string&) { areValuesThere = true; });
    co_await RealSeconds(Patience);
    areValuesThere = true;
}

void LoadingCircle::OnDisable() { boot::remoteValuesFetched.RemoveAllOf(this); }

void LoadingCircle::OnFrame()
{
    if (!next) return;
    constexpr float Values = 0.25f; // of the bar
    constexpr float Read = 0.9f;    // the progress of a scene whose files are there
    progress.SetDone(next->Progress() / Read * (1 - Values) + (areValuesThere ? Values : 0));
    progress.Advance(LoadingBarFill, loadingPercentage);
    if (!progress.IsFull() && !next->calledOff) return;
    next->allowed = true;
    if (next->calledOff) scenes::Load(SceneToLoad);
    next = nullptr;
}

void LoadingCircle::Destruct() { Destroy(&Owner()); }
