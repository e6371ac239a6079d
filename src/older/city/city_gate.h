// Components of a level's scenes that bring further ones.
#pragma once

#include "engine/core/component.h"
#include "engine/core/ref.h"

#include <string>
#include <vector>

// A border between two parts of a city: the next part comes when a car drives through, and the last one goes.
class CityGate : public Component
{
    COMPONENT(CityGate)

public:
    std::string levelToLoad, levelToUnload; // scenes; empty: none
    bool isTrigger = false;                 // speaks for the gate of its parent
    bool isTriggered = false;               // until the car has left
    bool tunnelLoaded = false;              // by four fingers, once
    std::vector<std::string> texts{"Careful! You’ll ruin the car.", "Ouch! We could’ve gotten hurt."};

    // Older scenes set these, and nothing follows from them.
    bool instantGameOver = false, used = false;
    Ref<Object> msg1, msg2, loader;
    std::string commonSceneName;

private:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnFrame() override; // developers' shortcuts
};

// Brings the scene with the traffic.
class LoadITS : public Component
{
    COMPONENT(LoadITS)

public:
    std::string ITSSceneName = "ITS"; // empty: none

private:
    void OnCreate() override;
};

namespace KRVGameConstants
{
inline std::string SceneNameToLoadFromPause, AdditveSceneName;
}

// For the last frame of an animation. What it loads has been named before, as by the button that begins the animation.
class LoadSceneAnimEvent : public Component
{
    COMPONENT(LoadSceneAnimEvent)

public:
    void NameScene(const std::string& scene) { KRVGameConstants::SceneNameToLoadFromPause = scene; }
    void NameAdditiveScene(const std::string& scene) { KRVGameConstants::AdditveSceneName = scene; }

    void LoadScene();         // the first
    void LoadSceneAdditive(); // both
};
