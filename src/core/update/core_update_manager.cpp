#include "core/update/core_update_manager.h"

#include "engine/core/object.h"

ENGINE_SYSTEM(CoreUpdateManager, -70) // before the cameras look

void CoreUpdateManager::ScheduleBehaviourRegister(CoreMonoBeh& behaviour)
{
    Runtime::Get().GetSystem<CoreUpdateManager>().added.emplace_back(behaviour);
}

void CoreUpdateManager::Queue::Add(CoreMonoBeh& behaviour)
{
    const LoopUpdateSettings& own = behaviour.*settings;
    if (!own.isInited) return;
    auto place = behaviours.end();
    if (isSorted)
        place =
            std::upper_bound(behaviours.begin(), behaviours.end(), own.UpdateOrder,
                             [this](int order, const auto& other) { return order < (*other.*settings).UpdateOrder; });
    behaviours.insert(place, behaviour);
}

void CoreUpdateManager::Queue::Perform() const
{
    for (const Ref<CoreMonoBeh>& one : behaviours)
    {
        CoreMonoBeh* behaviour = one;
        if (!behaviour || !(behaviour->*settings).eligibleForUpdate) continue;
        try
        {
            (behaviour->*update)();
        }
        catch (const std::exception& error)
        {
            ReportException(&behaviour->Owner(), behaviour->Class().name, error.what());
        }
    }
}

void CoreUpdateManager::OnFrameHooks()
{
    for (Queue* queue : {&updateQueue, &gameplayUpdateQueue, &fixedUpdateQueue})
    {
        std::erase(queue->behaviours, nullptr);
        for (const Ref<CoreMonoBeh>& behaviour : added)
            if (behaviour) queue->Add(*behaviour);
    }
    added.clear();
    fixedUpdateQueue.Perform();
}

void CoreUpdateManager::OnFrameDone()
{
    updateQueue.Perform();
    gameplayUpdateQueue.Perform();
}
