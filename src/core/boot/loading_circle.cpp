#include "core/boot/loading_circle.h"

#include "core/boot/boot_signals.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"

SCENE_FIELDS(LoadingCircle, LoadingBarFill, loadingPercentage, SceneToLoad)
SCENE_OPERATIONS(LoadingCircle, Destruct)

void LoadingCircle::GameSetup()
{
    SingletonPersistant::GameSetup();
    scenes::Loaded().Add(this, [this](Scene& scene) {
        if (scene.name == SceneToLoad) Destruct();
    });
}

void LoadingCircle::OnEnable()
{
    StartRoutine(WaitFor(boot::analyticsReady, 4));
    StartRoutine(WaitFor(boot::adsReady, 8)); // reports after the consent, so rarely as early as this
    StartRoutine(WaitFor(boot::remoteValuesFetched, 16));
}

void LoadingCircle::OnStart()
{
    time::SetScale(1);
    startLoadingAnim = true;
    next = scenes::LoadInBackground({SceneToLoad}).front();
    next->allowed = false; // it is read while the bar moves
}

// The signal counts each time it is raised, and the end of the waiting once more: no service can hold the game up.
template <class... Args>
Routine LoadingCircle::WaitFor(Event<Args...>& signal, float seconds)
{
    const HandlerId handler = signal.Add(this, [this](Args...) { UpdateLoadedTo(); });
    co_await RealSeconds(seconds);
    signal.Remove(handler);
    UpdateLoadedTo();
}

void LoadingCircle::OnDisable()
{
    boot::analyticsReady.RemoveAllOf(this);
    boot::adsReady.RemoveAllOf(this);
    boot::remoteValuesFetched.RemoveAllOf(this);
}

void LoadingCircle::OnFrame()
{
    if (!startLoadingAnim) return;
    progress.Advance(LoadingBarFill, loadingPercentage);
    if (!progress.IsFull()) return;
    startLoadingAnim = false;
    next->allowed = true;
    if (next->calledOff) scenes::Load(SceneToLoad);
}

void LoadingCircle::Destruct() { Destroy(&Owner()); }
