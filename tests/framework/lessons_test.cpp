// The driving lessons, played from their first screen by pressing what is on it.

#include "engine/storage/preferences.h"
#include "support/played_script.h"

#include <gtest/gtest.h>

TEST(Lessons, WhatWasWonAndBoughtIsThereOnTheNextDay)
{
    ASSERT_EQ(Play("framework/first_day", "Lessons"), "");
    ASSERT_EQ(Play("framework/second_day", "Lessons"), "");
    EXPECT_EQ(engine::preferences::GetInt("coinbalance"), 5); // 20 earned, 15 spent
}

TEST(Screens, LeadToAllOthersAndBackByKeyAndByButton) { EXPECT_EQ(Play("framework/all_screens", "Main_Menu_Day"), ""); }
