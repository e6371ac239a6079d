// What the next start finds of a game that is killed right now.
//
//     EXPECT_EQ(AfterCrash(&ScoreManager::GetCoinBalance), 180);
#pragma once

#include "engine/storage/files.h"
#include "engine/storage/preferences.h"

#include <filesystem>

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
