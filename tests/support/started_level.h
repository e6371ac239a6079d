// A level, started as a player starts it.
#pragma once

#include "engine/input/input.h"
#include "engine/ui/interface.h"
#include "support/engine_test.h"

class StartedLevel : public EngineTest
{
protected:
    // Past the introduction; `setsOff`: the belt on, the engine running.
    void StartLevel(const std::string& scene, bool setsOff = true)
    {
        const std::string start = "/Intro/Panel/Start";
        engine::scenes::Load(scene);
        Seconds(0.1f);
        ASSERT_TRUE(WaitUntil([&] { return engine::FindObject(start) && engine::ui::ObstacleTo(start).empty(); }))
            << engine::ui::ObstacleTo(start);
        Press("Return");
        ASSERT_TRUE(
            WaitUntil([] { return engine::ui::IsShown(*engine::FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
        for (const char* key : {"G", "X"}) // belt, engine
            if (setsOff) Press(key);
    }
    void Press(const char* key)
    {
        if (std::string_view(key).size() > 1) Seconds(0.32f); // what has just appeared takes no Return or Escape
        for (const bool isDown : {true, false}) engine::input::SendKey(key, isDown), Frames(2);
    }
    bool WaitUntil(const std::function<bool()>& isSo)
    {
        for (float most = 20; most > 0 && !isSo(); most -= FrameTime) Frames(1);
        return isSo();
    }
};
