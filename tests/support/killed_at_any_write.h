// What the next start finds of a game that was killed while it saved: the disk holds a part of what was written.
//
//     KilledAtAnyWrite([&] { Buy(car); }, [&] { EXPECT_EQ(coins, IsCarUnlocked(car) ? 500 : 3000); });
#pragma once

#include "engine/storage/files.h"
#include "engine/storage/preferences.h"

#include <filesystem>
#include <functional>
#include <gtest/gtest.h>

inline void KilledAtAnyWrite(const std::function<void()>& act, const std::function<void()>& check)
{
    using namespace engine;
    constexpr const char* Journal = "preferences.db-wal";
    constexpr uintmax_t Page = 4096 + 24;
    preferences::Save();
    const auto before = std::filesystem::file_size(files::DataFolder() / Journal);
    act();
    const auto after = std::filesystem::file_size(files::DataFolder() / Journal);
    ASSERT_GT(after, before) << "nothing was saved";

    const auto folder = std::filesystem::temp_directory_path() / "killed";
    const auto whole = folder / "whole", disk = folder / "part";
    const auto copy = [](const auto& from, const auto& to) {
        std::filesystem::create_directories(to);
        std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
    };
    copy(files::DataFolder(), whole);
    for (auto size = before; size <= after; size += Page)
    {
        SCOPED_TRACE(size);
        copy(whole, disk);
        std::filesystem::resize_file(disk / Journal, size);
        preferences::Open(disk / "preferences.db");
        check();
        preferences::Close();
        std::filesystem::remove_all(disk);
    }
    std::filesystem::remove_all(folder);
}
