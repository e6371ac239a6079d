// A running game without window, sound or waiting, fresh for each test.
// Each test has an empty data folder and preferences of its own, which outlive Restart.
#pragma once

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/random.h"
#include "engine/core/runtime.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "support/notes.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <optional>

class EngineTest : public testing::Test
{
protected:
    static constexpr float FrameTime = 0.02f;

    EngineTest()
    {
        engine::random::Seed(1);
        notes.clear();
    }

    virtual void Frames(int count)
    {
        for (int i = 0; i < count; ++i) runtime->Frame(FrameTime);
    }
    void Seconds(float seconds) { Frames(static_cast<int>(seconds / FrameTime + 0.5f)); }

    // Ends the game and starts it again, as a player does. What was stored stays.
    void Restart()
    {
        runtime.reset();
        runtime.emplace();
    }

    std::optional<engine::Runtime> runtime{std::in_place};
};

// A folder of authored data for one test, in place of the game's own.
class AssetTest : public EngineTest
{
protected:
    AssetTest()
    {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        own = engine::resources::AssetFolder();
        engine::resources::SetAssetFolder(folder);
    }
    ~AssetTest() override
    {
        runtime.reset();
        std::filesystem::remove_all(folder);
    }

    void Write(const std::string& path, const std::string& text)
    {
        std::filesystem::create_directories((folder / path).parent_path());
        std::ofstream(folder / path, std::ios::binary) << text;
    }
    void WriteScene(const std::string& name, const std::string& objects)
    {
        Write("scenes/" + name + ".scene.json", "{\"objects\": [" + objects + "]}");
    }
    void LoadScene(const std::string& name)
    {
        engine::scenes::Load(name);
        Frames(2); // the change, then the starts
    }

    std::filesystem::path folder = std::filesystem::temp_directory_path() / "assets";

    std::filesystem::path own; // the folder of the game's own data
};
