// Lies over the game while the scenes of a level load, and shows how far they are. It goes as soon as the last one is there,
// with those that the level itself has asked for.
#pragma once

#include "core/boot/eased_progress.h"
#include "engine/core/component.h"
#include "engine/core/scene.h"

class LoadingVisualiser : public Component
{
    COMPONENT(LoadingVisualiser)

public:
    Ref<Text> levelNumber; // hidden with its parent where levels have no number
    Ref<Text> m_ProgressText;
    Ref<Image> m_ProgressSlider;

    void OpenLevelSelect(); // leaves for the list of the chapter's levels
    void Destruct();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    float Done(); // 0..1; goes away where the level can't come

    EasedProgress progress;
    SceneLoads loads; // of the level

    static inline Ref<LoadingVisualiser> newest;
};
