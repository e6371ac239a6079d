// Cars on their way here: what the player sees of it, and what may go wrong.

#include "content/asset_bundle_download_manager.h"
#include "content/bundles/asset_handler.h"
#include "engine/ui/interface.h"
#include "framework/dialogs/dialog_manager.h"
#include "support/absent_car.h"
#include "support/texts.h"
#include "ui/popups/download_popups.h"

namespace
{

using Loader = AssetBundleDownloadManager;

class CarDownloadsTest : public AbsentCarTest
{
protected:
    CarDownloadsTest() : AbsentCarTest("van")
    {
        for (const char* shipped : {"Dialog", "UI", "Localisation.csv"})
            std::filesystem::create_symlink(own / "resources" / shipped, folder / "resources" / shipped);
        std::filesystem::create_symlink(own / "settings", folder / "settings");
        WriteScene(
            "Garage",
            R"({"name": "Dialogs", "components": [{"type": "DialogManager"}, {"type": "AssetBundleDownloadManager"}]})");
        server.answers[address] = van;
        Begin();
    }

    void Begin()
    {
        LoadScene("Garage");
        EXPECT_TRUE(WaitFor([] { return AssetHandler::Instance().IsInitialised(); }));
        Frames(10);
    }

    void Ask()
    {
        Loader::LoadCars(
            {"van"}, [](Object& prefab) { notes.push_back(prefab.name); }, [] { notes.push_back("none"); });
    }

    const HttpServer::Answer van{.body = PackBundle({{"CarsPrefab/van.template.json", R"({"name": "Van"})"}})};
};

}

TEST_F(CarDownloadsTest, ThePlayerSeesHowFarItIsAndKeepsTheCar)
{
    EXPECT_FALSE(Loader::IsCarDownloaded("van"));
    server.answers[address].ends = HttpServer::Ends::Never;
    Ask();
    EXPECT_TRUE(WaitFor([] { return ui::Shows("50%"); }));
    EXPECT_TRUE(ui::Shows("Your car is on its way"));

    EXPECT_TRUE(ui::Press("Cancel"));
    Frames(20);
    EXPECT_FALSE(ui::Shows("Your car is on its way"));
    server.answers[address] = van;
    EXPECT_TRUE(ui::Press("NoButton")); // a slip
    EXPECT_TRUE(WaitFor([] { return !notes.empty(); }));
    EXPECT_EQ(Taken(), Notes{"Van"});
    Seconds(0.5f);
    EXPECT_EQ(DialogManager::Count(), 0);

    resources::UnloadAll();
    Restart();
    Begin();
    net::SetOnline(false);
    EXPECT_TRUE(Loader::IsCarDownloaded("van"));
    Loader::LoadCarAsset("van", [](Object& prefab) { notes.push_back(prefab.name); });
    Frames(2);
    EXPECT_EQ(Taken(), Notes{"Van"});
}

TEST_F(CarDownloadsTest, WhateverGoesWrongThePlayerIsToldWhat)
{
    using enum HttpServer::Ends;
    struct Case
    {
        HttpServer::Answer answer;
        const char* notice;
    };
    for (const Case& each :
         {Case{{.status = 500}, "DownloadErrorPopup.Title"}, Case{{.body = "<html>"}, "DownloadErrorPopup.Title"},
          Case{{.body = van.body, .ends = BrokenOff}, "NoInternetPopup.Title"},
          Case{{.body = van.body, .ends = Never}, "NoInternetPopup.Title"},
          Case{{.announced = int64_t(1) << 60}, "LowMemoryPopup.Title"}})
    {
        server.answers[address] = each.answer;
        Ask();
        EXPECT_TRUE(WaitFor([] { return !notes.empty(); }));
        EXPECT_EQ(Taken(), Notes{"none"});
        Frames(5);
        EXPECT_TRUE(Says(each.notice)) << each.notice;
        EXPECT_TRUE(ui::Press("OkButton"));
        Frames(5);
        EXPECT_EQ(DialogManager::Count(), 0) << each.notice;
    }
    server.answers[address] = {.body = van.body, .ends = Never};
    Ask();
    Seconds(0.3f);
    EXPECT_TRUE(ui::Press("Cancel"));
    Frames(20);
    EXPECT_EQ(Taken(), Notes{});
    EXPECT_TRUE(ui::Press("YesButton"));
    Frames(2);
    EXPECT_EQ(Taken(), Notes{"none"});
}

TEST_F(CarDownloadsTest, AWholePackageShowsItsSizeAndGoesOnAfterALostConnection)
{
    server.answers[address].ends = HttpServer::Ends::Never;
    AssetBundleDownloadManager::Instance()->DownloadCars();
    const std::string size = GetBytesStr(static_cast<double>(van.body.size()), 0);
    const std::string half = GetBytesStr(static_cast<double>(van.body.size() / 2), 0) + "/" + size;
    EXPECT_TRUE(WaitFor([&] { return ui::Shows(half); }));
    EXPECT_TRUE(ui::Shows("Your cars are on their way"));
    EXPECT_TRUE(WaitFor([] { return !ui::Shows("Your cars"); })); // it stands still for too long
    EXPECT_EQ(DialogManager::Count(), 0);
    server.answers[address] = van;
    EXPECT_TRUE(WaitFor([] { return Loader::IsCarDownloaded("van"); }));
}

TEST(DownloadPopupTest, BytesAreShownInTheirLargestUnit)
{
    EXPECT_EQ(GetBytesStr(1048576, 2), "1.00 MB");
    EXPECT_EQ(GetBytesStr(1023, 0), "1023 B");
    EXPECT_EQ(GetBytesStr(1024.0 * 1024 * 1024 * 1024 * 5000, 0), "5000 TB");
}

TEST_F(CarDownloadsTest, CarsThatAreMissingComeBesideTheGame)
{
    Loader::StopBackgroundDownloadingDLCCars();
    Loader::StartBackgroundDownloadingDLCCars();
    EXPECT_TRUE(WaitFor([] { return Loader::IsCarDownloaded("van"); }));
    EXPECT_EQ(DialogManager::Count(), 0);
    Loader::DeleteAssetBundleCache();
    resources::UnloadAll();
    Restart();
    Begin();
    EXPECT_FALSE(Loader::IsCarDownloaded("van"));
}

TEST_F(CarDownloadsTest, ASceneComesInABundleAndLoadsAsAnyOther)
{
    const auto ask = [] {
        Loader::LoadScenes(
            {"van"}, [] { notes.push_back("here"); }, [] { notes.push_back("none"); });
    };
    server.answers[address] = {.status = 500};
    ask();
    EXPECT_TRUE(WaitFor([] { return !notes.empty(); }));
    EXPECT_EQ(Taken(), Notes{"none"});
    EXPECT_FALSE(scenes::Exists("van"));
    server.answers[address] = {.body = PackBundle({{"scenes/van.scene.json", R"({"objects": [{"name": "Island"}]})"}})};
    ask();
    EXPECT_TRUE(WaitFor([] { return !notes.empty(); }));
    EXPECT_EQ(Taken(), Notes{"here"});
    LoadScene("van");
    EXPECT_TRUE(FindObject("/Island"));
}

// A game that ships without the list of its bundles.
class FirstDownloadTest : public AbsentCarTest
{
protected:
    FirstDownloadTest() : AbsentCarTest("sq_hbk_003")
    {
        for (const char* shipped : {"Dialog", "UI", "Localisation.csv"})
            std::filesystem::create_symlink(own / "resources" / shipped, folder / "resources" / shipped);
        std::filesystem::create_symlink(own / "settings", folder / "settings");
        Write("resources/Linux/Configs/AssetHandlerConfig.asset.json",
              R"({"type": "AssetHandlerConfig", "manifestLocation": "REMOTE"})");
        WriteScene(
            "Garage",
            R"({"name": "Dialogs", "components": [{"type": "DialogManager"}, {"type": "AssetBundleDownloadManager"}]})");
    }
};

TEST_F(FirstDownloadTest, BringsOneCarByItself)
{
    server.answers["/Linux/Linux"] = {.body = PackBundle({{"AssetBundleManifest.json", R"({"sq_hbk_003": []})"}})};
    server.answers[address] = {.body = PackBundle({{"CarsPrefab/sq_hbk_003.template.json", R"({"name": "First"})"}})};
    LoadScene("Garage");
    EXPECT_TRUE(WaitFor([] { return Loader::IsCarDownloaded("sq_hbk_003"); }));
    Seconds(1);
    EXPECT_EQ(DialogManager::Count(), 0);
}
