// The driving lessons, played from their first screen by pressing what is on it.

#include "engine/storage/files.h"
#include "engine/storage/preferences.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace
{
// What the game complains about: what its script can't do, and whatever is wrong with the scenes.
std::string Play(const char* script, const char* scene = "Lessons")
{
    const auto game = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "game";
    FILE* pipe = popen(fmt::format("{} --headless --scene {} --data {} --script tests/framework/{}.script 2>&1",
                                   game.string(), scene, engine::files::DataFolder().string(), script)
                           .c_str(),
                       "r");
    std::string said;
    for (int letter; (letter = std::fgetc(pipe)) != EOF;) said += static_cast<char>(letter);
    return pclose(pipe) == 0 ? said : "It failed. " + said;
}
}

TEST(Lessons, WhatWasWonAndBoughtIsThereOnTheNextDay)
{
    ASSERT_EQ(Play("first_day"), "");
    ASSERT_EQ(Play("second_day"), "");
    EXPECT_EQ(engine::preferences::GetInt("coinbalance"), 5); // 20 earned, 15 spent
}

TEST(Screens, LeadToAllOthersAndBackByKeyAndByButton) { EXPECT_EQ(Play("all_screens", "Main_Menu_Day"), ""); }
