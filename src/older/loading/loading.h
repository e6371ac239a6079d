// What older scenes show while another one loads. Today's levels come with a LoadingVisualiser.
#pragma once

#include "engine/core/scene.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/game/singleton.h"

// On the scene "Loading", which lies over a screen until the next one is there. Where none comes, it goes again.
class LoadingCover : public Component
{
    COMPONENT(LoadingCover)

public:
    Event<> gone;

private:
    void OnFrame() override;

    float idle = 0; // seconds without anything that loads
};

// Stays through all scenes, and shows its children while it loads one.
class Loading : public SingletonPersistant<Loading>
{
    COMPONENT(Loading)

public:
    Ref<Text> loadingPercent;

    void LoadLevelWithPercentage(const std::string& level);

private:
    Routine Load(std::string level);
    void ShowChildren(bool show) const;
};

// A bar that only seems to know how far it is. Three quarters on, it adds the scene KRVGameConstants::LevelSceneToLoad.
class LoadingTips : public Component
{
    COMPONENT(LoadingTips)

public:
    Ref<Image> bar;
    Ref<Text> percentage;
    float t = 0; // grows with each frame

    void Creep(); // a little further, up to 0.98

private:
    void OnFrame() override;
    Routine LoadLevelForLoading(std::string levelScene);
    void Write() const;

    bool isAnimated = true;
};

class LoadingScene : public Component
{
    COMPONENT(LoadingScene)

public:
    std::string output, stack; // the last line of the log, and where it came from

    void TakeUserToTheChapterSelect(const std::string& answer); // "Not Now" and "Reset" do
    void HandleLog(const std::string& message, const std::string& stackTrace, const std::string& type);
    void Destruct();

private:
    void OnCreate() override;
};

// Wants the scene without a name. There is none.
class Preloader : public Component
{
    COMPONENT(Preloader)

public:
    std::shared_ptr<SceneLoad> loadpre;

private:
    void OnStart() override;
};
