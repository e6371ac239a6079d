// What the source files behind time.h, scene.h, object.h and game.h may do with the running game.
#pragma once

#include "engine/core/runtime.h"

namespace engine
{

struct RuntimeAccess
{
    static Runtime::Clock& Clock() { return Runtime::Get().clock; }
    static std::vector<Ref<Tracked>>& ToDestroy() { return Runtime::Get().toDestroy; }
    static std::deque<Runtime::Request>& Requests() { return Runtime::Get().requests; }
    static const std::vector<Scene*>& Loaded() { return Runtime::Get().loadedList; }
    static Scene*& Active() { return Runtime::Get().active; }
    static bool IsArriving() { return Runtime::Get().isArriving; }
    static Scene& Kept() { return *Runtime::Get().kept; }
    // Runs the last hooks of all objects, which may save something.
    static void EndScenes()
    {
        Runtime& game = Runtime::Get();
        while (!game.loaded.empty()) game.UnloadNow(*game.loaded.back());
        while (!game.kept->Roots().empty()) game.EndTree(*game.kept->Roots().back()), game.DeleteEnded();
    }
};

}
