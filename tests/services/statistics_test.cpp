// What the game tells the services about its players, and when.

#include "core/state/economy.h"
#include "core/state/progress.h"
#include "engine/ui/toggle.h"
#include "services/adjust_event_handler.h"
#include "services/day_track_event_handler.h"
#include "services/fire_analytics_event.h"
#include "services/firebase_events_manager.h"
#include "services/firebase_helper.h"
#include "services/firebase_initialize.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"

using namespace KRVFirebaseHelper;

class StatisticsTest : public AssetTest
{
protected:
    StatisticsTest()
    {
        resources::SetAssetFolder(own); // the game's own settings: every event needs its token there
        static_cast<platform::ServiceSettings&>(services.settings) = platform::SettingsFiles();
        resources::SetAssetFolder(folder);
    }

    // The first scene holds the services and leads on to the next.
    void Start()
    {
        WriteScene("Boot", R"({"name": "Services", "components": [
            {"type": "KRVFirebaseInitialize", "SceneToLoad": "Next"},
            {"type": "AdjustEventHandler"}, {"type": "DayTrackEventHandler"}]})");
        WriteScene("Next", R"({"name": "Title"})");
        LoadScene("Boot");
    }
    // Every event so far: "name parameter=value parameter=value".
    std::vector<std::string> Told()
    {
        std::vector<std::string> told;
        for (const auto& event : std::exchange(services.analytics.events, {}))
        {
            std::string& line = told.emplace_back(event.name);
            for (const auto& p : event.parameters)
                std::visit([&](const auto& value) { line += fmt::format(" {}={}", p.name, value); }, p.value);
        }
        return told;
    }
    using Events = std::vector<std::string>;

    ScriptedServices services;
};

TEST_F(StatisticsTest, WhatIsToldBeforeTheServiceIsReadyFollowsInOrder)
{
    services.analytics.answers = false;
    Start();
    EXPECT_TRUE(scenes::IsLoaded("Next"));
    LogFireBaseEvent("start", "level", 1);
    LogFireBaseEvent("start", "car", "Blue One", true);
    UserProperty("coins", "30");
    LogFirebaseEvent(" Level End ", {"Car Name", "Blue One", "extra"});
    Frames(5);
    EXPECT_EQ(Told(), Events{});

    services.analytics.answers = true;
    Frames(2);
    EXPECT_EQ(Told(), (Events{"start level=1 car=Blue One", "level_end car_name=Blue One"}));
    EXPECT_EQ(services.analytics.user["coins"], "30");

    KRVFirebaseInitialize::Instance()->SetEnabled(false);
    KRVFirebaseInitialize::Instance()->SetEnabled(true);
    Frames(2);
    EXPECT_EQ(Told(), Events{}) << "nothing is told twice";
}

TEST_F(StatisticsTest, NothingIsToldWhereTheServiceCanNotWork)
{
    services.analytics.problem = "too old";
    log::Capture log;
    Start();
    LogFireBaseEvent("start");
    Frames(5);
    EXPECT_EQ(Told(), Events{});
    EXPECT_TRUE(log.Contains("too old"));
}

// An event that begins ends the one before, and then waits to be ended itself.
TEST_F(StatisticsTest, AnEventIsGatheredFromItsParameters)
{
    Start();
    Frames(2);
    AnalyticsEvent("car").With("name", "Blue").WithAny("popup", "").WithAny("count", 0).With("share", 0.5).Send();
    EXPECT_EQ(Told(), Events{"car name=Blue share=0.5"});

    AnalyticsEvent("first").With("a", 1).SendWithNext();
    EXPECT_EQ(Told(), Events{});
    AnalyticsEvent("second").With("b", 2).Send();
    EXPECT_EQ(Told(), Events{"first a=1"});
    AnalyticsEvent("third").With("c", 3).With("d", 4).Send();
    EXPECT_EQ(Told(), (Events{"second b=2", "third c=3 d=4"}));
}

TEST_F(StatisticsTest, AttributionSendsOneEventAfterTheOther)
{
    Start();
    log::Capture log;
    for (const char* name : {"car_unlock", "start_levels", "unlock_item"}) AdjustEventHandler::TrackEvent(name);
    const auto& tokens = platform::Settings().attribution.events;
    auto& tracked = services.attribution.tracked;
    Seconds(0.4f);
    EXPECT_TRUE(tracked.empty());
    Seconds(0.2f);
    EXPECT_EQ(tracked, std::vector{tokens.at("car_unlock")});
    Seconds(0.5f);
    EXPECT_TRUE(log.Contains("start_levels"));
    Seconds(0.5f);
    EXPECT_EQ(tracked, (std::vector{tokens.at("car_unlock"), tokens.at("unlock_item")}));

    // Every scene brings the handler along, and one stays.
    const Object* first = &AdjustEventHandler::Instance()->Owner();
    CreateObject("Another").Add<AdjustEventHandler>();
    Frames(2);
    EXPECT_EQ(&AdjustEventHandler::Instance()->Owner(), first);
    EXPECT_EQ(services.attribution.starts, 1);

    // Without a network the service keeps what it gets, until it hears that it is back.
    Seconds(2);
    net::SetOnline(false);
    AdjustEventHandler::TrackEvent("unlock_item");
    Seconds(0.6f);
    EXPECT_EQ(tracked.size(), 3);
    EXPECT_TRUE(services.attribution.offline);
    net::SetOnline(true);
    Seconds(0.6f);
    EXPECT_FALSE(services.attribution.offline);
}

TEST_F(StatisticsTest, DaysOfPlayAreCountedOnce)
{
    using std::chrono::days, std::chrono::hours;
    const auto installed = std::chrono::system_clock::from_time_t(1'700'000'000);
    const std::vector<std::pair<hours, Events>> starts{{days(0), {}},
                                                       {days(2), {"get_user_day_1 action=day_1"}},
                                                       {days(2) + hours(1), {}},
                                                       {days(9), {"get_user_day_2 action=day_2"}}};
    for (const auto& [after, told] : starts)
    {
        time::SetDate(installed + after);
        Start();
        Frames(2);
        LogFireBaseEvent("end", "of", "day"); // events of one parameter wait for the next
        EXPECT_EQ(Told(), told);
        Restart();
    }
}

TEST_F(StatisticsTest, SomeWatchedVideosCountTwice)
{
    Start();
    Frames(2);
    for (int i = 0; i < 111; ++i) KRVFirebaseEventsManager::GetVideoWatchedEvent();
    LogFireBaseEvent("end", "of", "videos");
    std::vector<std::string> milestones;
    for (int count : {5, 10, 20, 30, 40, 50, 60, 70, 80, 90, 100})
        milestones.push_back(fmt::format("watch_rewarded_video_{} action=video", count));
    EXPECT_EQ(Told(), milestones);
    Seconds(111 + 11);
    EXPECT_EQ(services.attribution.tracked.size(), 111 + 11);
}

TEST_F(StatisticsTest, ItemsAreToldWithWhatIsKnownOfThem)
{
    using namespace KRVFirebaseEventsManager;
    Start();
    Frames(2);
    KRVGameConstants::LastPlayedLevelNo = 4;
    const std::string level = " content_name=career content_type=campus level=4 ";
    UnlockItemEvent({.source = "home", .itemType = "chapter", .itemName = "night", .currency = "coins"});
    UnlockItemEvent({.source = "catalog",
                     .itemType = "car",
                     .itemName = "suv",
                     .unlockType = "video",
                     .custItemLabel = "color_no",
                     .itemNo = 2,
                     .currency = "keys",
                     .currencySpent = "3",
                     .action = "video"});
    DisplayNotEnoughPopupEvent({.currency = StorePreference::FREE, .type = "store", .action = "shown"});
    EXPECT_EQ(Told(),
              (Events{"unlock_item" + level + "item_type=chapter item_name=night currency_type=coins source=home",
                      "unlock_item" + level + "type=video item_type=car item_name=suv item_no=2 keys_spent=3 " +
                          "action=video color_no=0 source=catalog",
                      "display_not_enough_popup item_name= type=not_enough__popup_store" + level +
                          "source=level_end action=shown"}));
    Seconds(4);
    std::vector<std::string> tokens;
    for (const char* name : {"unlock_item", "chapter_unlock", "unlock_item", "car_unlock", "car_unlocked_by_video"})
        tokens.push_back(AdjustEventHandler::GetEventToken(name));
    EXPECT_EQ(services.attribution.tracked, tokens);
}

TEST_F(StatisticsTest, EveryFifthAdvertOfTheFirstFiftyIsTold)
{
    Start();
    Frames(2);
    for (const auto& [before, isTold] : {std::pair{43, false}, {44, true}, {49, true}, {54, false}})
    {
        KRVGameConstants::TotalVideoAdsWatched = before;
        KRVFirebaseEventsManager::FirebaseEventAdsWatched("interstitials");
        LogFireBaseEvent("end", "of", "advert");
        EXPECT_EQ(services.analytics.Count(fmt::format("ads_watched_{}", before + 1)), isTold) << before;
    }
}

TEST_F(StatisticsTest, AToggleTellsOnlyThatItWasSwitchedOn)
{
    Start();
    Frames(2);
    Object& object = CreateObject("Music");
    auto& toggle = object.Add<Toggle>();
    auto& event = object.Add<FireMultipleAnalyticsEvent>();
    event.EventLabel = "screen_button";
    event.Parameters = {{"source", "sounds"}, {"button_name", "music"}};
    Frames(1);
    toggle.SetOn(true);
    toggle.SetOn(false);
    EXPECT_EQ(Told(), Events{"tap_screen_button content_name=career level=0 source=sounds button_name=music"});
}
