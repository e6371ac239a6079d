// Lies over the game while the scenes of a level load, and shows how far they are. It stays until the last one is there.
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
    void FollowLoads();

    static constexpr float BeforeLoading = 0.75f; // of the bar
    EasedProgress progress{BeforeLoading, 1};
    SceneLoads loads; // of the level
    bool isFull = false;

    static inline Ref<LoadingVisualiser> newest;
};
