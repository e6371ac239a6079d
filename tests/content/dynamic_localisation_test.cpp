// Texts from a server on this machine.

#include "content/dynamic_localisation.h"
#include "core/state/room_settings.h"
#include "engine/net/http.h"
#include "engine/storage/files.h"
#include "framework/localisation/global_localisation.h"
#include "support/bundles.h"
#include "support/engine_test.h"
#include "support/http_server.h"

namespace
{

class DynamicLocalisationTest : public AssetTest
{
protected:
    DynamicLocalisationTest()
    {
        net::SetOnline(true);
        Write("resources/Localisation.csv", "KEY,English\nPlay,Play\nQuit,Quit\n");
        Write("resources/Configs/DownloadConfig.asset.json",
              R"({"type": "DownloadConfig", "requestProvider": "WEBREQUEST", "retryCount": 0})");
        WriteScene(
            "Menu",
            R"({"name": "Texts", "components": [{"type": "DynamicLocalisation"}, {"type": "LocalisationRemoteData"}]})");
        server.answers["/winter"] = {.body = "KEY,English,Dutch\nPlay,Play in the snow,Spelen\n"};
        server.answers["/summer"] = {.body = "KEY,English\nQuit,Go swimming\n"};
        server.answers["/login"] = {.body = "<html>Log in first</html>"};
    }

    // What the studio names; then the menu is opened.
    void Begin(const std::string& assets)
    {
        SpecialOfferVariables::LocalisationAssetData = "{\"assets\": [" + assets + "]}";
        Restart();
        LoadScene("Menu");
        Seconds(1);
    }
    std::string Asset(const std::string& name, int version, const std::string& page) const
    {
        return fmt::format(R"({{"ver": {}, "type": 1, "name": "{}", "url": "{}"}})", version, name,
                           server.Address("/" + page));
    }
    static std::string Text(const char* key) { return GlobalLocalisation::GetTextOrKey(key); }

    HttpServer server;
};

}

TEST_F(DynamicLocalisationTest, NewTextsAreFetchedOnceAndKept)
{
    const std::string both = Asset("snow", 1, "winter") + "," + Asset("sun", 1, "summer");
    Begin(both);
    EXPECT_EQ(Text("Play"), "Play in the snow");
    EXPECT_EQ(Text("Quit"), "Go swimming");
    EXPECT_TRUE(GlobalLocalisation::CanUseLanguage("Dutch"));
    EXPECT_EQ(server.Requests().size(), 2);

    Begin(both);
    EXPECT_EQ(Text("Play"), "Play in the snow");
    EXPECT_EQ(server.Requests().size(), 2);

    server.answers["/winter"].body = "KEY,English\nPlay,Skate\n";
    DynamicLocalisation::Instance()->AddLocalisations({{2, LocalisationAsset::CSV, "snow", server.Address("/winter")}});
    Seconds(1);
    EXPECT_EQ(Text("Play"), "Skate");
    EXPECT_EQ(Text("Quit"), "Go swimming"); // the others stay
}

TEST_F(DynamicLocalisationTest, TextsComeInBundlesToo)
{
    const std::string asset =
        fmt::format(R"({{"ver": 1, "type": 0, "name": "snow", "url": "{}"}})", server.Address("/bundle"));
    server.answers["/bundle"].body = PackBundle({{"Texts/other.csv", "KEY,English\nPlay,No\n"}});
    Begin(asset);
    EXPECT_EQ(Text("Play"), "Play") << "a bundle without them";
    server.answers["/bundle"].body = PackBundle({{"Texts/snow.csv", server.answers["/winter"].body}});
    Begin(asset);
    EXPECT_EQ(Text("Play"), "Play in the snow");
    server.answers.clear();
    Begin(asset);
    EXPECT_EQ(Text("Play"), "Play in the snow") << "kept";
}

TEST_F(DynamicLocalisationTest, WhatCannotBeReadChangesNothing)
{
    Begin(Asset("snow", 1, "winter"));
    Begin(Asset("snow", 2, "login") + "," + Asset("snow", 2, "missing") + "," + Asset("../../bus", 1, "summer") +
          R"(,{"ver": 1, "type": 1, "name": "sun", "url": "http://example.com/summer"})");
    EXPECT_EQ(Text("Play"), "Play");
    EXPECT_EQ(Text("Quit"), "Quit");
    Begin(Asset("snow", 1, "missing"));
    EXPECT_EQ(Text("Play"), "Play in the snow"); // still on the device
    Begin("1, {}");
    EXPECT_EQ(Text("Play"), "Play");
}
