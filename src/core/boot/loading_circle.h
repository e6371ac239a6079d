// Fills the bar of the first screen and leads on to the title.
//
// The bar may go to 65% at once, and 25% further for each service that reports or has been waited for long enough: after
// any two of them it gets full.
#pragma once

#include "core/boot/eased_progress.h"
#include "engine/core/scene.h"
#include "framework/game/singleton.h"

class LoadingCircle : public SingletonPersistant<LoadingCircle>
{
    COMPONENT(LoadingCircle)

public:
    Ref<Image> LoadingBarFill;
    Ref<Text> loadingPercentage;
    std::string SceneToLoad = "Intro";

    float fillPercentage() const { return progress.Shown(); } // 0..1
    float loadedTo() const { return progress.Target(); }
    void Destruct();

private:
    void GameSetup() override;
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;
    void UpdateLoadedTo() { progress.Raise(0.25f); }
    template <class... Args>
    Routine WaitFor(Event<Args...>& signal, float seconds);
    void SceneLoaded(const std::string& name);

    EasedProgress progress{0.65f, 0.5f};
    bool startLoadingAnim = false;
    std::shared_ptr<SceneLoad> next;
};
