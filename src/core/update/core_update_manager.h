// Calls the behaviours of core_mono_beh.h, queue by queue.
//
// A queue never changes while it runs: new behaviours join at the start of the next frame, and removed ones leave then.
#pragma once

#include "core/update/core_mono_beh.h"
#include "engine/core/runtime.h"

class CoreUpdateManager : public System
{
public:
    static void ScheduleBehaviourRegister(CoreMonoBeh& behaviour);

private:
    struct Queue
    {
        LoopUpdateSettings CoreMonoBeh::*settings;
        void (CoreMonoBeh::*update)();
        bool isSorted = true; // by the order of update; those with the same one as they joined
        std::vector<Ref<CoreMonoBeh>> behaviours{};

        void Add(CoreMonoBeh& behaviour);
        void Perform() const;
    };

    void OnFrameHooks() override;
    void OnFrameDone() override;

    std::vector<Ref<CoreMonoBeh>> added;
    Queue updateQueue{&CoreMonoBeh::UM_SETTINGS_UPDATE, &CoreMonoBeh::CoreUpdate};
    Queue gameplayUpdateQueue{&CoreMonoBeh::UM_SETTINGS_GAMEPLAYUPDATE, &CoreMonoBeh::CoreGameplayUpdate};
    Queue fixedUpdateQueue{&CoreMonoBeh::UM_SETTINGS_FIXEDUPDATE, &CoreMonoBeh::CoreFixedUpdate, false};
};
