// The hub of the older game.

#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "economy/score_manager.h"
#include "engine/app/app.h"
#include "engine/storage/files.h"
#include "engine/ui/interface.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "older/hub/chapter_select.h"
#include "older/hub/chapter_status.h"
#include "older/services/also_play_old.h"
#include "services/promotion/promotion.h"
#include "support/engine_test.h"
#include "support/http_server.h"
#include "support/scripted_services.h"
#include "ui/navigation/back_button.h"

using namespace KRVGameConstants;

namespace
{

class HubTest : public EngineTest
{
protected:
    HubTest()
    {
        services.dialogs.permissions[Location] = true;
        Open();
    }
    void Open()
    {
        scenes::Load("ChapterSelect");
        Seconds(0.6f);
    }
    void Press(const std::string& element)
    {
        EXPECT_TRUE(ui::Press("/Hub/" + element)) << element;
        Seconds(0.6f);
    }
    bool IsUp(const std::string& popup) const { return FindObject("/Hub/" + popup)->IsActive(); }

    static constexpr const char* Location = "android.permission.ACCESS_COARSE_LOCATION";
    ScriptedServices services;
};

}

TEST_F(HubTest, StarsOpenEachModeForGood)
{
    for (const auto& [mode, key, screen] : {std::tuple("FreeDrive", "IsFreeDriveUnlocked", "LevelSelect_FreeMode"),
                                            std::tuple("Races", "IsChallengesUnlocked", "LevelSelect_missions"),
                                            std::tuple("Night", "IsNightUnlocked", "LevelSelect_night"),
                                            std::tuple("Seasons", "IsSeasonsUnlocked", "LevelSelect_Seasons")})
    {
        const std::string card = std::string("Cards/") + mode, popups = std::string(mode) + "Popups/",
                          buttons = "/Window/Buttons/";
        CollectedStars = 0;
        Open();
        Press(card);
        EXPECT_TRUE(IsUp(popups + "Locked")) << mode;
        Press(popups + "Locked" + buttons + "Later");

        CollectedStars = 96;
        Press(card);
        EXPECT_TRUE(IsUp(popups + "Reached")) << mode;
        Press(popups + "Reached" + buttons + "Later");
        EXPECT_FALSE(preferences::Has(key)) << "later is no yes";
        Press(card);
        Press(popups + "Reached" + buttons + "Go");
        EXPECT_EQ(preferences::GetInt(key), 1);
        EXPECT_FALSE(IsUp(popups + "Reached")) << mode;
        Press(popups + "Congrats" + buttons + "Go");
        EXPECT_TRUE(scenes::IsLoaded(screen)) << mode;

        Open();
        Press(card);
        EXPECT_TRUE(scenes::IsLoaded(screen)) << mode << " needs no question any more";
    }
}

TEST_F(HubTest, IsWhereItsWaysComeBackTo)
{
    for (const char* over : {"Store", "Settings"})
    {
        Press(over);
        EXPECT_TRUE(scenes::IsLoaded(over));
        KRVBackButtonHelper::BackButtonPressed();
        Seconds(0.6f);
        EXPECT_EQ(scenes::All().size(), 1) << over;
    }

    ScoreManager::UpdateCoinBalance(250);
    Frames(2);
    EXPECT_TRUE(ui::Shows(std::to_string(ScoreManager::GetCoinBalance())));

    // The garage waits for the 35th car.
    CarList& cars = CarDynamicData::Instance()->SortedDynamicCars;
    const CarList all = cars;
    cars.resize(34);
    Press("Garage");
    EXPECT_TRUE(IsUp("Cars"));
    Press("Cars/Window/Buttons/Later");
    cars = all;
    Seconds(2);
    EXPECT_TRUE(scenes::IsLoaded("ChapterSelect")) << "it was called off";
    cars.resize(34);
    Press("Garage");
    cars = all;
    Seconds(2);
    EXPECT_TRUE(scenes::IsLoaded("Garage"));
    KRVBackButtonHelper::BackButtonPressed();
    Seconds(0.6f);
    EXPECT_TRUE(scenes::IsLoaded("ChapterSelect"));

    Press("Back");
    EXPECT_TRUE(scenes::IsLoaded("Intro"));
    EXPECT_TRUE(Main_Menu().starts_with("Main_Menu")) << "from the title one gets to today's menu";
}

TEST_F(HubTest, AsksNoMoreOftenThanItShould)
{
    services.settings.storePage = "https://example.org/game";
    LatestAppVersion = 999;
    TimesUpdatePopupShown = 2;
    services.dialogs.permissions[Location] = false;
    const auto asks = [this] {
        Open();
        return std::pair(IsUp("Update"), IsUp("Where"));
    };
    EXPECT_EQ(asks(), std::pair(true, true));
    EXPECT_EQ(TimesUpdatePopupShown, 3);
    services.dialogs.shouldExplain = true;
    EXPECT_EQ(asks(), std::pair(false, false)) << "once in a run";
    ChapterSelect::HasAskedForPermission = false; // as the next run begins
    EXPECT_EQ(asks(), std::pair(false, true));
    services.dialogs.shouldExplain = ChapterSelect::HasAskedForPermission = false;
    EXPECT_EQ(asks(), std::pair(false, false)) << "the player has said no for good";

    net::SetOnline(false);
    Press("Achievements");
    ASSERT_EQ(services.dialogs.alerts.size(), 1);
    EXPECT_EQ(services.dialogs.alerts[0].title, "NO INTERNET CONNECTION.");
    EXPECT_TRUE(services.gameServices.opened.empty());
}

TEST_F(HubTest, ShowsSixOtherGamesOnceAllAreThere)
{
    HttpServer server;
    const auto picture = files::Read("assets/resources/Pictures/Options/Bow.png");
    services.settings.gameInit = server.Address("");
    for (const bool isWhole : {false, true})
    {
        std::string games;
        for (const char* name : promotion::NamesOfMoreGames)
        {
            const std::string file = fmt::format("/{}.png", name);
            if (isWhole || file != "/six.png") server.answers[file] = {.body = *picture};
            games += fmt::format(R"({}"{}": {{"image_url": "{}", "click_url": "https://example.org{}"}})",
                                 games.empty() ? "" : ", ", name, server.Address(file), file);
        }
        server.answers["/games/init?game_id=yvb_android"] = {.body = R"({"result": {"more_games": {)" + games + "}}}"};
        Object& fetcher = CreateObject("Fetcher");
        const auto& caches = fetcher.Add<DynamicAlsoPlayOld>();
        Seconds(1);
        EXPECT_TRUE(DynamicAlsoPlayOld::AlsoPlay_1_Loaded);
        EXPECT_EQ(DynamicAlsoPlayOld::AlsoPlay_6_Loaded, isWhole);
        EXPECT_EQ(caches.savedAlsoPlays.size(), isWhole ? 1 : 5) << "what is there isn't asked for again";
        EXPECT_EQ(caches.imgLink06, server.Address("/six.png"));
        Destroy(&fetcher);
        Open();
        EXPECT_EQ(ui::IsShown(*FindObject("/Hub/Games/Game1")), isWhole);
    }
    Press("Games/Game6");
    ASSERT_FALSE(app::OpenedWebPages().empty());
    EXPECT_EQ(app::OpenedWebPages().back(), "https://example.org/six.png");
}

TEST_F(HubTest, CardsSayWhatOlderScenesGaveThem)
{
    auto& card = *FindObject("/Hub/Cards/Night")->Get<ChapterStatus>();
    card.lessons.clear();
    card.Stars_achived = 12;
    card.totalStarsForThisChapter = 60;
    EXPECT_TRUE(ui::Shows("NEED 96"));
    preferences::SetInt("IsNightUnlocked", 1);
    card.Refresh();
    Frames(2);
    EXPECT_TRUE(ui::Shows("12/60"));
    EXPECT_FALSE(ui::Shows("NEED 96"));
}
