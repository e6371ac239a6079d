// Scenes: trees of objects from assets/scenes/NAME.scene.json, loaded alone or beside others.
#pragma once

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "engine/core/routine.h"

#include <future>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

class SceneFiles; // scene_files.h

// A load that was asked for. Loads take effect between two frames, in the order in which they were asked for.
struct SceneLoad : std::enable_shared_from_this<SceneLoad>
{
    std::string scene;
    bool single = true; // it replaces the loaded scenes
    bool inBackground = false;
    bool allowed = true; // while false the load is held back at 90 percent, and with it what was asked for later
    bool done = false;
    bool failed = false;    // there is no such scene, its file is broken, or it was to stand beside one that failed
    bool calledOff = false; // another single scene was asked for before it came

    // 0..0.9 while its files are read, 1 when its objects are there.
    float Progress() const;
    bool HasEnded() const { return done || failed || calledOff; }
    // For routines: co_await load->Ended();
    Until Ended() const;

    std::shared_ptr<SceneFiles> files; // those that are read in the background
    std::shared_ptr<Scene> read;       // its objects, until they arrive
    std::shared_future<void> ready;    // what they still have to do before
};
using SceneLoads = std::vector<std::shared_ptr<SceneLoad>>;

namespace scenes
{

// Replaces the loaded scenes, or adds one to them, after the current frame. Asking again for the same single one before it
// has come counts once.
std::shared_ptr<SceneLoad> Load(std::string_view name);
std::shared_ptr<SceneLoad> Add(std::string_view name);
// Scenes that belong together, such as the parts of a level: the first replaces the loaded ones, the others come beside it,
// one every other frame. The game goes on while their models, pictures and data are read.
//
//     for (auto& part : scenes::LoadInBackground({"City", "Level_7"}))
//     {
//         while (!part->HasEnded()) bar->Show(part->Progress()), co_await NextFrame();
//         if (part->failed) ...
//     }
//
// What the last of them `brings` once it is there is read with it, so that it comes at once.
SceneLoads LoadInBackground(const std::vector<std::string>& names, const std::vector<std::string>& brings = {});
// The same for scenes that come beside those that are there.
SceneLoads AddInBackground(const std::vector<std::string>& names);
void Unload(std::string_view name); // the only one stays, for new objects need a place

const std::vector<Scene*>& All(); // in load order, without the kept objects
Scene* Find(std::string_view name);
inline bool IsLoaded(std::string_view name) { return Find(name) != nullptr; }
// New objects stand here. The single scene at first.
Scene* Active();
void SetActive(std::string_view name);

// Names are those of files below assets/scenes, without an ending: "Street", "Parts/Harbour".
bool Exists(std::string_view name);
std::vector<std::string> Names(); // every scene that the game ships
// The objects of a scene, to be looked at: none of them ever wakes. None where its file is broken.
std::unique_ptr<Scene> Read(std::string_view name);

// Whether the creation hooks of a scene run at the moment.
bool IsArriving();
// Raised when the objects of a scene have been created and enabled, before their start hooks.
Event<Scene&>& Loaded();

}

}
