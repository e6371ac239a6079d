// A service answers each question once, and in a later frame.

#include "engine/storage/preferences.h"
#include "platform/ads.h"
#include "platform/analytics.h"
#include "platform/asset_packs.h"
#include "platform/attribution.h"
#include "platform/consent.h"
#include "platform/game_services.h"
#include "platform/system_dialogs.h"
#include "support/engine_test.h"

using namespace platform;

using AnswersTest = EngineTest;

TEST_F(AnswersTest, ComeOnceAndNeverWithinTheCall)
{
    engine::preferences::SetText("TrackingPermission", "Denied"); // else the player is asked
    int answers = 0;
    auto note = [&](const auto&...) { ++answers; };
    const std::pair<const char*, std::function<void()>> questions[] = {
        {"analytics", [&] { Analytics().Start(note); }},
        {"sign-in", [&] { GameServices().SignIn(note); }},
        {"achievement", [&] { GameServices().UnlockAchievement("first", note); }},
        {"size of a pack", [&] { AssetPacks().GetSize("none", note); }},
        {"removal of a pack", [&] { AssetPacks().Remove("none", note); }},
        {"mobile data", [&] { AssetPacks().AskForMobileData(note); }},
        {"permission", [&] { SystemDialogs().AskForPermission("location", note); }},
        {"tracking", [&] { Consent().AskForTracking(note); }},
        {"session",
         [&] {
             Attribution().sessionTracked.Add(nullptr, note);
             Attribution().Start({});
         }},
        {"event",
         [&] {
             Attribution().eventTracked.Add(nullptr, note);
             Attribution().Track("abc");
         }},
        {"adverts",
         [&] {
             Ads().started.Add(nullptr, note);
             Ads().Start("", {});
         }},
        {"banner",
         [&] {
             Ads().Banner().loaded.Add(nullptr, note);
             Ads().Banner().loadFailed.Add(nullptr, note);
             Ads().Banner().Load();
         }},
        {"no advert to show",
         [&] {
             Ads().Interstitial().showFailed.Add(nullptr, note);
             Ads().Interstitial().Show();
         }},
    };
    for (const auto& [what, ask] : questions)
    {
        answers = 0;
        ask();
        EXPECT_EQ(answers, 0) << what;
        Seconds(1);
        EXPECT_EQ(answers, 1) << what;
    }
}
