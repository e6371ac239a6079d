// Pictures of other games, and what players write to the studio, against a server on this machine.

#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/app/app.h"
#include "engine/storage/files.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "engine/ui/interface.h"
#include "services/promotion/promotion_fetchers.h"
#include "support/engine_test.h"
#include "support/http_server.h"
#include "support/scripted_services.h"
#include "support/texts.h"

using namespace KRVGameConstants;

namespace
{

class PromotionTest : public EngineTest
{
protected:
    PromotionTest()
    {
        const auto picture = files::Read("assets/resources/Pictures/Options/Bow.png");
        for (const char* name : {"/1.png", "/2.png", "/3.png", "/4.png", "/5.png", "/6.png"})
            server.answers[name] = {.body = *picture};
        server.answers["/broken.png"] = {.body = "no picture"};
    }

    std::string Offer(const std::string& picture) const
    {
        return R"({"image_url": ")" + server.Address(picture) + R"(", "click_url": "https://example.com)" + picture +
               R"(", "campaign": "spring"})";
    }

    HttpServer server;
    ScriptedServices services;
};

}

TEST_F(PromotionTest, OtherGamesShowOnceAllTheirPicturesAreThere)
{
    const std::vector<std::string> slots{"one", "two", "three", "four", "five", "six"};
    const auto list = [&](const std::string& last) {
        std::string all;
        for (int i = 0; i < 6; ++i)
            all += (i ? ", " : "") + ("\"" + slots[i] + "\": ") +
                   Offer(i < 5 ? "/" + std::to_string(i + 1) + ".png" : last);
        return "{" + all + "}";
    };
    for (const auto& [last, isShown] : {std::pair("/broken.png", false), std::pair("/6.png", true)})
    {
        More_games = list(last);
        if (!DynamicAlsoPlay::IsActive()) CreateObject("Fetcher").Add<DynamicAlsoPlay>();
        DynamicAlsoPlay::Instance()->FetchAlsoPlay();
        Seconds(1);
        scenes::Load("Main_Menu_Day");
        Seconds(0.2f);
        EXPECT_EQ(ui::Shows("More games"), isShown) << last;
        scenes::Load("Street");
        Frames(3);
    }
    EXPECT_EQ(server.Requests().size(), 7u) << "what is there isn't fetched again";

    scenes::Load("Main_Menu_Day");
    Seconds(0.5f);
    const size_t pages = app::OpenedWebPages().size();
    EXPECT_TRUE(ui::Press("/Menu/Tabs/MoreGames"));
    Seconds(0.5f);
    EXPECT_TRUE(ui::Press("/MoreGames/Games/Sixth"));
    Frames(2);
    ASSERT_EQ(app::OpenedWebPages().size(), pages + 1);
    EXPECT_EQ(app::OpenedWebPages().back(), "https://example.com/6.png");
}

TEST_F(PromotionTest, WhatAPlayerWritesStaysUntilItHasArrived)
{
    files::Write(files::DataFolder() / "services.json", R"({"feedback": ")" + server.Address("") + "\"}");
    ScriptedServices here;
    scenes::Load("GameOver");
    Seconds(0.5f);
    EXPECT_TRUE(ui::Press("/Result/TellUs"));
    Frames(2);
    const std::string form = "/Result/Feedback/Window/", send = form + "Buttons/Send";
    auto& words = *FindObject(form + "Words")->Get<InputField>();
    words.SetText("  ");
    EXPECT_FALSE(ui::Press(send)) << "nothing is written yet";
    words.SetText("More ducks & lorries!");
    FindObject(form + "Age")->Get<DropDown>()->SetValue(2);
    EXPECT_TRUE(ui::Press(send));
    Seconds(1);
    EXPECT_EQ(words.text, "More ducks & lorries!");
    EXPECT_TRUE(here.dialogs.alerts.empty());

    EXPECT_TRUE(ui::Press("OkButton"));
    Seconds(0.5f);
    server.answers["/feedback/submit"] = {};
    EXPECT_TRUE(ui::Press(send));
    Seconds(1);
    EXPECT_EQ(here.dialogs.alerts.size(), 1u);
    EXPECT_FALSE(FindObject("/Result/Feedback")->IsActive());
    const std::string request = server.Requests().back();
    EXPECT_NE(request.find("feedback=More%20ducks%20%26%20lorries%21&age_group=13-16&gender=X"), std::string::npos)
        << request;
}

TEST_F(PromotionTest, TheMenuTellsOfTheFreeDriveOnceItIsOpen)
{
    SessionCounter = 2;
    scenes::Load("Main_Menu_Day");
    Seconds(0.2f);
    EXPECT_FALSE(Says("FeaturePromo.Passengers.Title")) << "he couldn't go there";

    IsChapterUnlocked(ChapterMode::FreeDrive) = true;
    std::string told; // however late that was
    for (int session = 5; session <= 8; ++session)
        for (int visit = 0; visit < 2; ++visit)
        {
            SessionCounter = session;
            scenes::Load("Main_Menu_Day");
            Seconds(0.2f);
            told += Says("FeaturePromo.Passengers.Title") ? "P" : Says("FeaturePromo.Blueprints.Title") ? "B" : "-";
            if (told.back() == '-') continue;
            EXPECT_TRUE(ui::Press(told.back() == 'P' ? "/Promotion/Passengers/Window/Close"
                                                     : "/Promotion/Blueprints/Window/Close"));
        }
    EXPECT_EQ(told, "P-B-----");

    preferences::SetInt("FeaturePromoOpenSince", 20);
    // A passenger has asked him before; then he has found a car part, too.
    for (const auto& [session, found] : {std::pair(20, "missions_desc"), {21, "r_b_collected"}})
    {
        preferences::SetInt(found, 1);
        SessionCounter = session;
        scenes::Load("Main_Menu_Day");
        Seconds(0.2f);
        EXPECT_FALSE(Says("FeaturePromo.Passengers.Title") || Says("FeaturePromo.Blueprints.Title")) << found;
    }

    preferences::Delete("FeaturePromoOpenSince"); // a save from before there was such a key
    SessionCounter = 30;
    scenes::Load("Main_Menu_Day");
    Seconds(0.2f);
    EXPECT_FALSE(Says("FeaturePromo.Passengers.Title"));
}
