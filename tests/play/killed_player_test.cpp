// Whoever is killed while the game saves has what he had, or what he has got for it: nothing is lost, and nothing comes twice.

#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "economy/score_manager.h"
#include "engine/storage/preference_file.h"
#include "engine/ui/interface.h"
#include "levels/level_data_manager.h"
#include "play/hud/ui_manager.h"
#include "support/killed_at_any_write.h"
#include "support/new_game_test.h"

using namespace KRVGameConstants;

namespace
{

enum class Ends { Pressed, Watched, Won };
struct Deal
{
    const char* name;
    std::vector<const char*> way;   // buttons
    std::vector<const char*> saved; // what the last step changes
    Ends ends = Ends::Pressed;
};

const Deal deals[] = {
    {"Races", {"/Menu/Tabs/Challenge"}, {"Challende_Next_counter", "ChallengeList"}},
    {"Cup", {"/Menu/Tabs/Challenge", "/Challenge/SundayCup/Enter"}, {"coinbalance", "RaceMode_1_paidEntries"}},
    {"CupForAdvert",
     {"/Menu/Tabs/Challenge", "/Challenge/SundayCup/Watch"},
     {"RaceMode_1_videosRemaining", "RaceMode_1_paidEntries"},
     Ends::Watched},
    {"FreeDrive",
     {"/Menu/Tabs/FreeDrive", "/FreeDrive/Open/Pass/Ready/Drive"},
     {"FreeDriveInterval_isTimerActive", "FreeDriveInterval_isPaid"}},
    {"Gift", {"/Menu/Rewards", "/Rewards/Gift/Boxes/Blue"}, {"LastRewardTime", "coinbalance"}},
    {"StarCrate",
     {"/Menu/Rewards", "/Rewards/Vip/Open"},
     {"VIP_rewardsCount", "coinbalance", "blueprintbalance", "keybalance"}},
    {"Lesson",
     {"/Career/Difficulties/Novice", "/Menu/Levels/Content/Level_1", "/Intro/Panel/Start"},
     {"coinbalance", "totalStarCount", "P0.L1.SW", "P0.L2.IsU"},
     Ends::Won},
};

class KilledPlayer : public NewGameTest, public testing::WithParamInterface<Deal>
{
protected:
    void Press(const char* button)
    {
        for (float most = 20; most > 0 && !(FindObject(button) && ui::ObstacleTo(button).empty()); most -= 0.5f)
            Seconds(0.5f);
        ASSERT_TRUE(ui::Press(button)) << button;
        Seconds(0.5f);
    }
    static PreferenceMap Saved()
    {
        PreferenceMap found;
        for (const auto& [key, value] : preferences::All())
            if (std::ranges::count(GetParam().saved, key) > 0) found.emplace(key, value);
        return found;
    }
};

}

TEST_P(KilledPlayer, HasWhatHePaysWithOrWhatHeGets)
{
    const Deal& deal = GetParam();
    LevelOf(ChapterMode::Career, 41)->IsUnlocked = true;
    WorldOf(ChapterMode::FreeDrive)->IsUnlocked = true;
    OpenWorldVariables::IsTimerActive = false;
    VIP_rewardsCount = 1;
    ScoreManager::SetCoinBalance(40);
    for (size_t i = 0; i + 1 < deal.way.size(); ++i) Press(deal.way[i]);
    if (deal.ends == Ends::Won) Press(deal.way.back());

    const PreferenceMap before = Saved();
    PreferenceMap after;
    KilledAtAnyWrite(
        [&] {
            deal.ends == Ends::Won ? UIManager::Instance()->WinLevel() : Press(deal.way.back());
            if (deal.ends == Ends::Watched) services.ads.WatchVideo();
            Seconds(0.5f);
            after = Saved();
        },
        [&] { EXPECT_TRUE(Saved() == before || Saved() == after); });
    EXPECT_NE(before, after);
}

INSTANTIATE_TEST_SUITE_P(Of, KilledPlayer, testing::ValuesIn(deals), [](const auto& info) { return info.param.name; });
