// Fills the bar of the first screen while the title is read and the values from outside are fetched, and leads on to it.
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

    float fillPercentage() const { return progress.Done(); } // 0..1
    void Destruct();

private:
    void GameSetup() override;
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;
    Routine WaitForValues();

    EasedProgress progress;
    bool areValuesThere = false;
    std::shared_ptr<SceneLoad> next; // none once it may come
};
