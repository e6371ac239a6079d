// What a player sees whose own car is not here.

#include "content/asset_bundle_download_manager.h"
#include "core/state/cars.h"
#include "core/state/remote_values.h"
#include "engine/core/text.h"
#include "engine/storage/files.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "levels/level_data_manager.h"
#include "support/absent_car.h"
#include "support/texts.h"
#include "ui/garage/base_garage.h"

using namespace KRVGameConstants;
namespace fs = std::filesystem;

namespace
{

class MissingCarTest : public AbsentCarTest
{
protected:
    const std::string missing = "ts_sed_008", file = "CarsPrefab/ts_sed_008.template.json";

    MissingCarTest() : AbsentCarTest("ts_sed_008")
    {
        LinkAll(own, folder, {"resources", "AssetBundles"});
        LinkAll(own / "resources", folder / "resources", {"CarsPrefab", "Configs", "Linux"});
        LinkAll(own / "resources/CarsPrefab", folder / "resources/CarsPrefab", {fs::path(file).filename()});
        IsCarUnlocked(missing) = true;
        CurrentCar = missing;
    }

    static void LinkAll(const fs::path& from, const fs::path& to, const std::vector<std::string>& others)
    {
        fs::create_directories(to);
        for (const auto& entry : fs::directory_iterator(from))
            if (const std::string name = entry.path().filename(); !std::ranges::count(others, name))
                fs::create_symlink(entry.path(), to / name);
    }
    void Open(const char* scene)
    {
        scenes::Load(scene);
        Seconds(1);
    }
    static bool IsShown(const char* element) { return ui::IsShown(*FindObject(element)); }

    const HttpServer::Answer car{.body = PackBundle({{file, files::Read(own / "resources" / file).value()}})};
};

}

TEST_F(MissingCarTest, ItStandsInTheGarageAsAPictureAndHidesNothingBehindIt)
{
    Open("Garage");
    const auto garage = BaseGarage::Instance();
    const auto onShow = [&] { return garage->Car() ? garage->Car()->CarName : "picture"; };
    EXPECT_EQ(onShow(), "picture");
    for (const char* step : {"Next", "Previous", "Previous", "Next"})
    {
        const bool wasPicture = onShow() == "picture";
        EXPECT_TRUE(ui::Press(step));
        Frames(2);
        EXPECT_EQ(onShow() == "picture", !wasPicture);
        EXPECT_EQ(IsShown("/Garage/Picture"), !wasPicture);
    }
    EXPECT_TRUE(Says("CarAway.Title"));
    EXPECT_FALSE(IsShown("/Garage/Actions/Select")) << "a picture can't be driven";

    const HttpServer::Answer withoutCar{.body = PackBundle({{"Other.txt", "x"}})},
        broken{.body = PackBundle({{file, "{"}})};
    for (const HttpServer::Answer& bad : {HttpServer::Answer{.status = 500}, withoutCar, broken})
    {
        server.answers[address] = bad;
        EXPECT_TRUE(ui::Press("/Garage/Actions/Download"));
        EXPECT_TRUE(WaitFor([] { return Says("DownloadErrorPopup.Title"); }));
        EXPECT_TRUE(ui::Press("OkButton"));
        Seconds(0.5f);
        EXPECT_TRUE(IsShown("/Garage/Picture"));
    }
    server.answers[address] = car;
    EXPECT_TRUE(ui::Press("/Garage/Actions/Download"));
    EXPECT_TRUE(WaitFor([&] { return onShow() == missing; }));
    Seconds(0.5f);
    EXPECT_FALSE(IsShown("/Garage/Picture"));
    EXPECT_TRUE(IsShown("/Garage/Actions/Select"));
}

TEST_F(MissingCarTest, TheMenuTellsWhichCarStandsInAndBringsTheRightOne)
{
    Open("Main_Menu_Day");
    const auto onRoad = [] { return FindObject("/SchoolYard/Car")->GetInChildren<Cars>()->carName; };
    EXPECT_TRUE(WaitFor([] { return Says("CarAway.Title"); }));
    EXPECT_NE(onRoad(), missing);
    EXPECT_TRUE(ui::Shows(Said(missing))) << "it is called by its name";

    server.answers[address] = car;
    for (engine::Button* button : FindObject("/Dialogs")->GetAllInChildren<engine::Button>())
        if (button->Owner().GetInChildren<engine::Text>()->text == Said("Garage.Download"))
            button->Owner().name = "Download";
    EXPECT_TRUE(ui::Press("Download"));
    EXPECT_TRUE(WaitFor([&] { return onRoad() == missing; }));
}

TEST_F(MissingCarTest, ALessonLendsAnotherOneAndSaysSo)
{
    Open("Level_2");
    EXPECT_TRUE(
        WaitFor([] { return FindObject("/Intro/Panel/Start") && ui::ObstacleTo("/Intro/Panel/Start").empty(); }));
    EXPECT_NE(CurrentCar, missing);
    EXPECT_EQ(FindObject("/Player")->GetInChildren<Cars>()->carName, CurrentCar.Get());
    EXPECT_TRUE(ui::Press("/Intro/Panel/Start"));
    EXPECT_TRUE(WaitFor([&] { return ui::Shows(text::ToUpper(Said(missing))); }));
    Open("Main_Menu_Day");
    EXPECT_EQ(CurrentCar, missing) << "it is the player's own still";
}

TEST_F(MissingCarTest, ARaceDoesNotWaitForIt)
{
    Open("Main_Menu_Day");
    levels::Load(Grace_plays + 1, ChapterMode::Challenge);
    EXPECT_TRUE(WaitFor([] { return scenes::IsLoaded("MatchMaking"); }));
    EXPECT_TRUE(WaitFor([] { return !scenes::IsLoaded("MatchMaking"); }));
}
