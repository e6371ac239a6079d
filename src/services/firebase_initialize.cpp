#include "services/firebase_initialize.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/runtime.h"
#include "engine/core/scene.h"
#include "platform/analytics.h"

SCENE_FIELDS(KRVFirebaseInitialize, SceneToLoad)

namespace
{
void Close()
{
    KRVFirebaseInitialize::FirebaseDependenciesChecked = false;
    KRVFirebaseInitialize::OnFirebaseInitedAction.Clear();
}
BEFORE_FIRST_SCENE(Close)
}

void KRVFirebaseInitialize::WhenReady(std::function<void()> work)
{
    if (FirebaseDependenciesChecked) return work();
    OnFirebaseInitedAction.Add(nullptr, std::move(work));
}

void KRVFirebaseInitialize::OnEnable()
{
    if (FirebaseDependenciesChecked) return;
    platform::Analytics().Start([](const std::string& problem) {
        if (!problem.empty()) return log::Error("no statistics on this device: {}", problem);
        if (!std::exchange(FirebaseDependenciesChecked, true)) OnFirebaseInitedAction();
    });
}

void KRVFirebaseInitialize::OnStart() { scenes::Load(SceneToLoad); }
