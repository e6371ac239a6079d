// What the next start finds of a game that is killed right now.
//
//     EXPECT_EQ(AfterCrash(&ScoreManager::GetCoinBalance), 180);
#pragma once

#include "engine/core/runtime.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"

#include <filesystem>
#include <optional>

template <class Read>
auto AfterCrash(Read read)
{
    using namespace engine;
    const auto disk = std::filesystem::temp_directory_path() / "crash";
    std::filesystem::copy(files::DataFolder(), disk, std::filesystem::copy_options::recursive);
    preferences::Open(disk / "preferences.db");
    const auto found = read();
    preferences::Open(files::DataFolder() / "preferences.db");
    std::filesystem::remove_all(disk);
    return found;
}

// The game is killed right now, and started again.
inline void StartAfterCrash(std::optional<engine::Runtime>& runtime)
{
    using namespace engine;
    const auto disk = std::filesystem::temp_directory_path() / "crash";
    std::filesystem::copy(files::DataFolder(), disk, std::filesystem::copy_options::recursive);
    runtime.reset();
    preferences::Close();
    std::filesystem::remove_all(files::DataFolder());
    std::filesystem::rename(disk, files::DataFolder());
    preferences::Open(files::DataFolder() / "preferences.db");
    runtime.emplace();
}
