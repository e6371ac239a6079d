// From the first scene to the main menu, as a player comes there.

#include "core/state/cars.h"
#include "core/state/progress.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/storage/save_state.h"
#include "engine/ui/interface.h"
#include "platform/desktop/kept_remote_values.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"

// Starts the game at its first scenes and follows a player through consent, gift, title and
// documents until the next scene is reached. WaitFor runs frames until a scene is loaded, and
// scripted services stand in for network, ads and dialogs, so a test decides what they answer.
// Restart plays the next day: what was stored stays, and the scenes have to be loaded again.
class StartTest : public EngineTest
{
protected:
    // False where it never comes.
    bool WaitFor(const char* scene)
    {
        // Gives up after 3000 frames, so a scene that never comes fails the test instead of
        // hanging it.
        for (int i = 0; i < 3000 && !scenes::IsLoaded(scene); ++i) Frames(1);
        return scenes::IsLoaded(scene);
    }
    // Coins, blueprints and keys in one text, so that "300 6 6" can be compared at once and
    // printed when it differs.
    static std::string Balances()
    {
        return fmt::format("{} {} {}", ScoreManager::GetCoinBalance(), ScoreManager::GetBluePrintsBalance(),
                           ScoreManager::GetKeysBalance());
    }

    ScriptedServices services;
};

TEST_F(StartTest, ANewPlayerAgreesOnceAndKeepsEverything)
{
    struct Case
    {
        const char* name;
        bool online, answers;
    };
    for (auto [name, online, answers] :
         {Case{"online", true, true}, Case{"offline", false, true}, Case{"with silent services", true, false}})
    {
        SCOPED_TRACE(name);
        // Storage is emptied before the restart, so each case begins as a new player and the
        // session count below starts afresh.
        preferences::DeleteAll();
        Restart();
        net::SetOnline(online);
        services.analytics.answers = services.remoteValues.answers = answers;
        services.ads.consent = false;
        // Being optional, the replacement is put in place just for cases with answers, and it ends
        // with the round.
        std::optional<platform::Instead<platform::RemoteValueService, platform::KeptRemoteValues>> shipped;
        if (answers) shipped.emplace();
        log::Capture log;

        scenes::Load("Boot");
        ASSERT_TRUE(WaitFor("Intro"));
        Seconds(2);
        EXPECT_TRUE(ui::Press("Anywhere"));
        Seconds(1);
        // The tap on the title came before this, and must not be taken for consent.
        EXPECT_FALSE(services.ads.consent);
        Seconds(5);
        EXPECT_TRUE(scenes::IsLoaded("Intro")); // nothing goes on without an answer
        EXPECT_TRUE(ui::Press("OkButton"));
        Frames(2);
        // Silent services bring no gift, so the button is not even tried then.
        EXPECT_TRUE(!answers || ui::Press("LetsPlay")); // a gift is shown
        ASSERT_TRUE(WaitFor("Suburb"));                 // the very first lesson begins at once
        EXPECT_TRUE(KRVGameConstants::IsCarUnlocked(KRVGameConstants::DefaultCar));
        EXPECT_TRUE(Balances() == "300 6 6" || !answers) << Balances();

        // The next day the player has spent some, and is not asked again.
        ScoreManager::SetCoinBalance(0);
        ScoreManager::SetKeysBalance(2);
        // Holds "0 6 2" where the gift arrived. Had it been given again after the restart, or the
        // old balance restored, the comparison below would fail.
        const std::string before = Balances();
        Restart();
        scenes::Load("Boot");
        ASSERT_TRUE(WaitFor("Main_Menu_Day"));
        EXPECT_TRUE(Balances() == before || !answers) << Balances() << " after " << before;
        EXPECT_EQ(KRVGameConstants::SessionCounter, 2);
        for (const log::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Error) << line.text;
    }
}

TEST_F(StartTest, WhoseSaveWasDamagedIsToldUntilHeHasSeenIt)
{
    // Set once before the loop, so the later starts depend on what the game itself made of the
    // mark.
    preferences::SetInt(preferences::WereBroken, 1);
    for (int start : {1, 2, 3})
    {
        services.dialogs.alerts.clear();
        Restart();
        scenes::Load("Intro");
        Seconds(1);
        // The alert comes at starts 1 and 2, since showing it is not enough to clear the mark. OK
        // is pressed at the second, so the third stays quiet. The comparison turns true and false
        // into one alert and none.
        EXPECT_EQ(services.dialogs.alerts.size(), start < 3) << start;
        if (start == 2) services.dialogs.Press("OK");
        Seconds(0.1f);
    }
}

TEST_F(StartTest, OnlyAGameWithAddressesNeedsAConnection)
{
    net::SetOnline({});
    for (const bool isNeeded : {true, false})
    {
        // With no address configured the game needs no connection, and must then count as online.
        services.settings.content = isNeeded ? "https://example.com" : "";
        EXPECT_EQ(net::needsConnection(), isNeeded);
        EXPECT_TRUE(isNeeded || net::IsOnline());
    }
}

TEST_F(StartTest, TheTextsThatComeWithTheGameAreReadInIt)
{
    preferences::SetText("FTUE_Intro", "oneTime");
    scenes::Load("Intro");
    Seconds(5);
    for (auto [button, text] : {std::pair("Terms", "On real roads"), {"Privacy", "What the game keeps"}})
    {
        EXPECT_TRUE(ui::Press(button));
        Seconds(1);
        EXPECT_TRUE(ui::Shows(text));
        // The full path is needed because the intro has an OkButton of its own, which is pressed
        // further down to agree.
        EXPECT_TRUE(ui::Press("/Document(Clone)/Dialog/Content/OkButton"));
        Seconds(0.1f);
        EXPECT_FALSE(ui::Shows(text));
    }
    EXPECT_TRUE(scenes::IsLoaded("Intro"));
    EXPECT_TRUE(ui::Press("OkButton"));
    Seconds(0.1f);
    EXPECT_TRUE(KRVGameConstants::KRVGDPRPopupShown);
}

TEST_F(StartTest, TheBackKeyAsksBeforeItLeavesTheGame)
{
    // With consent already given the title would move on by itself, so the pause below shows that
    // the open question holds it back.
    KRVGameConstants::KRVGDPRPopupShown = true;
    preferences::SetText("FTUE_Intro", "oneTime");
    scenes::Load("Intro");
    Seconds(1);
    EXPECT_TRUE(ui::Press("Back"));
    Seconds(5); // the title waits for the answer
    EXPECT_TRUE(ui::Shows("Quit game"));
    EXPECT_TRUE(ui::Press("No"));
    EXPECT_TRUE(scenes::IsLoaded("Intro"));
    // After No the title carries on to the main menu as if nothing had been asked.
    EXPECT_TRUE(WaitFor("Main_Menu_Day"));
}
