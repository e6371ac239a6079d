// Scenes: trees of objects from assets/scenes/NAME.scene.json, loaded alone or beside others.
#pragma once

#include "engine/core/event.h"
#include "engine/core/object.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

class Scene
{
public:
    explicit Scene(std::string name) : name(std::move(name)) {}
    ~Scene();
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;

    const std::string name;
    const std::vector<Object*>& Roots() const { return roots; }

private:
    friend class Object;
    friend class Runtime;
    std::vector<Object*> roots; // owned
};

// A load that was asked for. It takes effect after the current frame, in the order of the requests.
struct SceneLoad
{
    std::string scene;
    bool single = true;
    bool allowed = true; // while false the load is held back at 90 percent, and with it what was asked for later
    bool done = false;
    bool failed = false; // there is no such scene, or its file is broken
    float Progress() const { return done ? 1 : 0.9f; }
};

namespace scenes
{

// Replaces the loaded scenes. Asking again for the same one before it has come counts once.
std::shared_ptr<SceneLoad> Load(std::string_view name);
std::shared_ptr<SceneLoad> Add(std::string_view name);
void Unload(std::string_view name); // the only one stays, for new objects need a place

const std::vector<Scene*>& All(); // in load order, without the kept objects
Scene* Find(std::string_view name);
inline bool IsLoaded(std::string_view name) { return Find(name) != nullptr; }
// New objects stand here. The single scene at first.
Scene* Active();
void SetActive(std::string_view name);

bool Exists(std::string_view name);
std::vector<std::string> Names(); // every scene that the game ships

// Raised when the objects of a scene have been created and enabled, before their start hooks.
Event<Scene&>& Loaded();

}

}
