// The game, played from its first screens by pressing what is on them.

#include "engine/storage/preferences.h"
#include "support/played_script.h"

#include <gtest/gtest.h>

TEST(Lessons, WhatWasWonIsThereOnTheNextDay)
{
    ASSERT_EQ(Play("framework/first_day", "Boot", "--developer"), "");
    ASSERT_EQ(Play("framework/second_day", "Level_Select"), "");
    EXPECT_EQ(engine::preferences::GetInt("coinbalance"),
              430); // 300 for a new player, 30 on the road, 100 for the stars
}

TEST(Screens, LeadToAllOthersAndBackByKeyAndByButton)
{
    engine::preferences::SetInt("P0.W2.IsU", 1); // the free drive is open
    engine::preferences::Save();
    EXPECT_EQ(Play("framework/all_screens", "Main_Menu_Day"), "");
}
