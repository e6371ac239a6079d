#include "support/engine_test.h"
#include "support/scripted_services.h"

using platform::AdFormat, platform::Ads, platform::FullScreenAd;

// Notes what the service tells, and whether it reports an advert to be ready at that moment.
class AdsTest : public EngineTest
{
protected:
    using Notes = std::vector<std::string>;

    AdsTest()
    {
        Ads().Start("key", {AdFormat::RewardedVideo, AdFormat::Interstitial, AdFormat::Banner});
        Listen("page", Ads().Interstitial());
        Listen("video", Ads().Rewarded());
    }
    void Listen(const std::string& name, FullScreenAd& ad)
    {
        auto note = [this, name, &ad = ad](const std::string& what) {
            notes.push_back(name + " " + what + (ad.IsReady() ? ", ready" : ""));
        };
        ad.ready.Add(nullptr, [note] { note("loaded"); });
        ad.loadFailed.Add(nullptr, [note](const std::string&) { note("not loaded"); });
        ad.opened.Add(nullptr, [note] { note("opened"); });
        ad.showFailed.Add(nullptr, [note](const std::string&) { note("not shown"); });
        ad.rewarded.Add(nullptr, [note](const std::string& placement) { note("pays " + placement); });
        ad.closed.Add(nullptr, [note] { note("closed"); });
    }
    Notes Taken() { return std::exchange(notes, {}); }

    ScriptedServices services;
    Notes notes;
};

TEST_F(AdsTest, AVideoPaysBeforeItClosesAndTheNextLoadsByItself)
{
    EXPECT_FALSE(Ads().Rewarded().IsReady());
    Seconds(1);
    EXPECT_EQ(Taken(), Notes{"video loaded, ready"});

    Ads().Rewarded().Show("revive");
    EXPECT_EQ(Taken(), Notes{});
    EXPECT_FALSE(Ads().Rewarded().IsReady());
    Frames(1);
    EXPECT_EQ(services.ads.onScreen->placement, "revive");
    services.ads.WatchVideo();
    EXPECT_EQ(Taken(), (Notes{"video opened", "video pays revive", "video closed"}));

    Seconds(1);
    Ads().Rewarded().Show("revive");
    Frames(1);
    services.ads.CloseVideo();
    EXPECT_EQ(Taken(), (Notes{"video loaded, ready", "video opened", "video closed"}));
}

TEST_F(AdsTest, AnInterstitialIsAskedForBeforeEveryShow)
{
    Ads().Interstitial().Show();
    Seconds(1);
    EXPECT_EQ(Taken(), (Notes{"page not shown", "video loaded, ready"}));

    Ads().Interstitial().Load();
    Ads().Interstitial().Load();
    Seconds(1);
    Ads().Interstitial().Show();
    Ads().Interstitial().Show();
    Frames(1);
    services.ads.WatchVideo();
    Seconds(2);
    EXPECT_EQ(Taken(), (Notes{"page loaded, ready", "page opened", "page not shown", "page closed"}));
}

TEST_F(AdsTest, WhatCanNotBeShownIsGone)
{
    Seconds(1);
    services.ads.canShow = false;
    Ads().Rewarded().Show("revive");
    Frames(1);
    services.ads.canShow = true;
    Seconds(1);
    EXPECT_EQ(Taken(), (Notes{"video loaded, ready", "video not shown", "video loaded, ready"}));
}

// The game asks again as soon as it hears of a failure.
TEST_F(AdsTest, FailedLoadsTakeLongerAndLonger)
{
    services.ads.hasAdverts = false;
    int failures = 0;
    Ads().Interstitial().loadFailed.Add(nullptr, [&](const std::string&) {
        ++failures;
        Ads().Interstitial().Load();
    });
    Ads().Interstitial().Load();
    Seconds(2);
    EXPECT_EQ(failures, 1);
    Seconds(60);
    EXPECT_GE(failures, 3);
    EXPECT_LE(failures, 5);

    services.ads.hasAdverts = true;
    Seconds(61);
    EXPECT_TRUE(Ads().Interstitial().IsReady());
    EXPECT_TRUE(Ads().Rewarded().IsReady());
}
