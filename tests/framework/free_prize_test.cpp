// The free prize: when it is due, what it pays, and what a restart leaves of it.

#include "engine/core/time.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/free_prize/free_prize_components.h"
#include "framework/free_prize/free_prize_manager.h"
#include "framework/preferences/preferences_factory.h"
#include "support/game_test.h"
#include "support/killed_after_payment.h"

using namespace framework;
using namespace std::chrono_literals;

namespace
{

// Each test builds a fresh game through StartWith and moves its clock by hand with ShownAfter, so
// an hour of waiting costs about a second of frames.
class FreePrizeTest : public GameTest
{
protected:
    FreePrizeTest()
    {
        // The text is the countdown's format, hours, minutes and seconds in two digits each.
        // Clearing the localisation after the write drops what an earlier test had loaded.
        Write("resources/Localisation.csv", "KEY,English\nFreePrize.NewPrize,{0:00}:{1:00}:{2:00}\n");
        Write("resources/Dialog/GeneralMessage.template.json",
              R"({"name": "Dialog", "components": [{"type": "DialogInstance"}], "children": [{"name": "Window"}]})");
        GlobalLocalisation::Clear();
    }

    // Settings is pasted straight into the JSON behind the last range, so it has to be empty or
    // start with a comma. Both ranges have equal ends, which makes the delay exactly 60 s and the
    // countdown exactly 3700 s. The date is set before the scene loads, as the manager counts from
    // it.
    FreePrizeManager& StartWith(const std::string& settings)
    {
        Start();
        engine::time::SetDate(now);
        WriteScene("Prize", R"({"name": "Dialogs", "components": [{"type": "DialogManager"}]},
            {"name": "Due"}, {"name": "Counting"}, {"name": "Pause"},
            {"name": "Prize", "components": [{"type": "FreePrizeManager", "DelayRangeToNextCountdown": {"Min": 60, "Max": 60},
                "TimeRangeToNextPrize": {"Min": 3700, "Max": 3700})" +
                                settings + R"(}]},
            {"name": "Watch", "components": [{"type": "Text"}, {"type": "TimeToFreePrizeDisplay"},
                {"type": "Button"}, {"type": "OnButtonClickShowFreePrizeDialog"},
                {"type": "EnableIfPrizeAvailable", "PrizeAvailableGameObject": "/Due",
                 "PrizeCountdownGameObject": "/Counting", "DelayGameObject": "/Pause"}]})");
        LoadScene("Prize");
        return *FreePrizeManager::Instance();
    }
    // What a second later is on the screen.
    std::string ShownAfter(std::chrono::seconds time)
    {
        // The date is set again after the frames, so whatever they add to the clock does not pile
        // up over several calls. The result joins the names of the objects found, so two shown at
        // once would fail a comparison too.
        engine::time::SetDate(now += time);
        Seconds(1.1f);
        engine::time::SetDate(now);
        std::string shown;
        for (const char* name : {"Due", "Counting", "Pause"})
            if (engine::FindObject(name)) shown += name;
        return shown;
    }
    static void Tap() { engine::FindObject("Watch")->Get<engine::Button>()->Click(); }

    // An hour before New Year, so that a countdown of 3760 s crosses into another day, month and
    // year.
    std::chrono::system_clock::time_point now{std::chrono::sys_days{std::chrono::year{2026} / 12 / 31} + 23h};
};

}

TEST_F(FreePrizeTest, IsPaidOnceItIsDueHoweverItsDialogCloses)
{
    FreePrizeManager& prize = StartWith("");
    EXPECT_EQ(ShownAfter(0s), "Pause");
    EXPECT_EQ(ShownAfter(100s), "Counting");
    // The prize is due 60 + 3700 = 3760 s after the start. After 100 s there are 3660 s left,
    // which is one hour and one minute.
    EXPECT_EQ(engine::FindObject("Watch")->Get<engine::Text>()->text.substr(0, 5), "01:01");
    Tap();
    EXPECT_EQ(DialogManager::Count(), 0); // not yet
    EXPECT_EQ(ShownAfter(3700s), "Due");
    const int amount = prize.CurrentPrizeAmount;
    // The scene sets no amount, so this is the manager's own range, with 20 excluded.
    EXPECT_TRUE(amount >= 10 && amount < 20) << amount;
    Tap();
    Tap();
    // The manager has to outlive its scene, as the reference taken before is used again below. It
    // must also forget the lost dialog, or the next tap would open nothing.
    LoadScene("Prize"); // the dialog goes with its scene, and nothing is paid
    EXPECT_EQ(DialogManager::Count(), 0);
    Tap();
    ASSERT_EQ(DialogManager::Count(), 1);
    // Has to exist before the dialog closes, because the payment happens in that call. After the
    // restart the coins must not have been kept on their own, or the same prize could be collected
    // twice.
    KilledAfterPayment killed;
    engine::FindComponent<DialogInstance>()->DoneCancel();
    EXPECT_EQ(GameManager::Instance()->GetPlayer()->Coins(), amount);
    EXPECT_FALSE(prize.IsShowingFreePrizeDialog());
    EXPECT_EQ(ShownAfter(0s), "Pause");
    killed.Restart();
    EXPECT_EQ(coinWallet.GetCoinBalance(), 0) << "paid, and still due";
}

TEST_F(FreePrizeTest, ComesBackAfterARestartWhereItIsSaved)
{
    // A saved time that is no date is logged with its text and counts as due, so a damaged entry
    // cannot lock the player out of the prize.
    PreferencesFactory::SetText("FreePrize.NextCountdownStart", "tomorrow");
    engine::log::Capture log;
    EXPECT_TRUE(StartWith(R"(, "SaveAcrossRestarts": true)").IsPrizeAvailable());
    EXPECT_TRUE(log.Contains("\"tomorrow\""));

    FreePrizeManager::Instance()->StartNewCountdown();
    // 23:00:00 plus 60 s of delay and 3700 s of countdown is 00:02:40 on the next day.
    EXPECT_EQ(PreferencesFactory::GetText("FreePrize.NextPrize"), "01/01/2027 00:02:40");
    now += 24h;
    EXPECT_TRUE(StartWith(R"(, "SaveAcrossRestarts": true)").IsPrizeAvailable());
    // Without the setting the saved time is ignored and a new countdown begins, although the same
    // entry made the prize due one line earlier.
    EXPECT_FALSE(StartWith("").IsPrizeAvailable());
}
