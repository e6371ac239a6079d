// Adverts and alerts as a player of the desktop game meets them.

#include "engine/app/screen.h"
#include "engine/core/time.h"
#include "engine/ui/interface.h"
#include "platform/ads.h"
#include "platform/consent.h"
#include "platform/system_dialogs.h"
#include "support/engine_test.h"

using namespace platform;

class DrawnTest : public EngineTest
{
protected:
    DrawnTest() { engine::screen::SetSize(1280, 720); }

    void Press(std::string_view element)
    {
        EXPECT_TRUE(engine::ui::Press(element)) << element;
        Frames(3);
    }

    std::vector<std::string> notes;
};

TEST_F(DrawnTest, AVideoStopsTheGameAndPaysWhoeverWatchesItToTheEnd)
{
    Ads().Start("", {AdFormat::RewardedVideo});
    Ads().Rewarded().rewarded.Add(nullptr, [&](const std::string& placement) {
        notes.push_back(fmt::format("{} at speed {}", placement, engine::time::Scale()));
    });
    Ads().Rewarded().closed.Add(nullptr, [&] { notes.push_back("closed"); });
    for (float watched : {1.0f, 10.0f})
    {
        Seconds(1);
        Ads().Rewarded().Show("revive");
        Seconds(0.5f);
        engine::time::Hold(engine::CreateObject("Hazard"), 0.5f); // a level that was loaded meanwhile begins
        Seconds(watched);
        EXPECT_EQ(engine::time::Scale(), 0);
        Press("CloseAd");
    }
    EXPECT_EQ(notes, (std::vector<std::string>{"closed", "revive at speed 0.5", "closed"}));
}

TEST_F(DrawnTest, ThePlayerIsAskedOnceWhetherAdvertisersMayFollow)
{
    auto note = [&](TrackingPermission given) { notes.push_back(std::string(engine::EnumName(given))); };
    Consent().AskForTracking(note);
    Consent().AskForTracking(note);
    Frames(2);
    EXPECT_TRUE(notes.empty());
    Press("No");
    EXPECT_FALSE(engine::FindObject("Alert(Clone)"));
    EXPECT_EQ(notes, (std::vector<std::string>{"Denied", "Denied"}));
    Restart();
    EXPECT_EQ(Consent().Tracking(), TrackingPermission::Denied);
    Consent().AskForTracking(note);
    EXPECT_EQ(notes.size(), 2u);
    Frames(2);
    EXPECT_FALSE(engine::FindObject("Alert(Clone)"));
    EXPECT_EQ(notes.size(), 3u);
}

TEST_F(DrawnTest, ALineOfTheSystemGoesByItselfWhileTheGameStandsStill)
{
    engine::time::Hold(engine::CreateObject("Pause"), 0);
    SystemDialogs().ShowToast("Saved");
    Seconds(2);
    EXPECT_TRUE(engine::ui::Shows("Saved"));
    Seconds(2);
    EXPECT_FALSE(engine::ui::Shows("Saved"));
}

TEST_F(DrawnTest, AlertsWaitForEachOther)
{
    auto note = [&](int button) { notes.push_back(std::to_string(button)); };
    engine::time::Hold(engine::CreateObject("Hazard"), 0.5f);
    SystemDialogs().ShowAlert("Leave?", "The lesson is not over.", {"Stay", "Leave"}, note);
    SystemDialogs().ShowAlert("Sure?", "Really?", {"Yes"}, note);
    Frames(2);
    EXPECT_EQ(engine::time::Scale(), 0) << "nobody drives on behind it";
    EXPECT_FALSE(engine::ui::Press("Yes"));
    Press("Leave");
    Press("Yes");
    EXPECT_EQ(notes, (std::vector<std::string>{"1", "0"}));
    EXPECT_FALSE(engine::FindObject("Alert(Clone)"));
    EXPECT_EQ(engine::time::Scale(), 0.5f);

    // Two fingers at once give one answer, and none to the next alert.
    SystemDialogs().ShowAlert("Leave?", "", {"Stay", "Leave"}, note);
    SystemDialogs().ShowAlert("Sure?", "", {"Yes"}, note);
    Frames(2);
    const int fingers[] = {engine::ui::Hold("Stay"), engine::ui::Hold("Leave")};
    for (int finger : fingers) engine::ui::Release(finger);
    Frames(3);
    EXPECT_EQ(notes.size(), 3u);
    Press("Yes");
    EXPECT_EQ(notes, (std::vector<std::string>{"1", "0", "0", "0"}));
}
