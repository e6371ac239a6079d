// Cars that the game doesn't ship, from a server on this machine.

#include "content/bundles/asset_handler.h"
#include "content/transfer/sha256.h"
#include "engine/net/http.h"
#include "engine/storage/files.h"
#include "older/services/asset_bundle_manager_new.h"
#include "support/bundles.h"
#include "support/engine_test.h"
#include "support/http_server.h"

namespace
{

// A van and a bus on the same wheels.
class BundlesTest : public AssetTest
{
protected:
    BundlesTest()
    {
        net::SetOnline(true);
        // A busy machine may say nothing for a second.
        Write("resources/Configs/DownloadConfig.asset.json",
              R"({"type": "DownloadConfig", "requestProvider": "WEBREQUEST", "retryCount": 0})");
        Write("resources/Linux/Configs/AssetHandlerConfig.asset.json", R"({"type": "AssetHandlerConfig"})");
        Write("resources/Linux/Configs/BundlePackages/Cars.asset.json",
              R"({"type": "BundlePackageConfig", "packageName": "CARS",
            "downloadLocation": "REMOTE", "bundleNames": ["wheels", "van", "bus"], "assetNameBundleNamePair":
            [{"assetName": "van_001", "bundleName": "van"}, {"assetName": "bus_001", "bundleName": "bus"}]})");
        Write("AssetBundles/Linux/Linux",
              PackBundle({{"AssetBundleManifest.json", R"({"wheels": [], "van": ["wheels"], "bus": ["wheels"]})"}}));
        server.answers["/Linux/wheels"].body = wheels;
        server.answers["/Linux/van"].body = van;
        server.answers["/Linux/bus"].body = PackBundle({{"Cars/bus_001.template.json", R"({"template": "Wheels"})"}});
        Begin();
    }

    static AssetHandler& Handler() { return AssetHandler::Instance(); }
    bool Begin()
    {
        std::optional<bool> isReady;
        const auto done = Handler().OnInitialized.Add(nullptr, [&] { isReady = true; });
        const auto failed = Handler().OnInitializationFailed.Add(nullptr, [&] { isReady = false; });
        Handler().Initialize(server.Address(""));
        WaitFor([&] { return isReady.has_value(); });
        Handler().OnInitialized.Remove(done);
        Handler().OnInitializationFailed.Remove(failed);
        return isReady.value();
    }
    template <class Condition>
    void WaitFor(Condition condition)
    {
        for (int i = 0; i < 1000 && !condition(); ++i) Frames(1);
        ASSERT_TRUE(condition());
    }

    // Notes how it ends, below its name.
    template <class Request>
    std::shared_ptr<Request> Follow(const std::string& name, std::shared_ptr<Request> request)
    {
        request->OnCompleted.Add(nullptr, [name](const auto&) { notes.push_back(name + " is here"); });
        request->OnFailed.Add(nullptr, [name](const std::string& reason) { notes.push_back(name + ": " + reason); });
        request->Send();
        return request;
    }
    Notes Fetch(const std::string& asset)
    {
        const auto request = Follow(asset, Handler().LoadAssetRequest(asset));
        WaitFor([&] { return !notes.empty(); });
        return Taken();
    }

    const std::string wheels = PackBundle({{"Wheels.template.json", R"({"name": "Wheels"})"}});
    const std::string van = PackBundle(
        {{"Cars/van_001.template.json", R"({"template": "Wheels", "name": "Van"})"}, {"Cars/van_001.txt", "A van"}});
    HttpServer server;
};

}

TEST_F(BundlesTest, ACarComesWithAllThatItNeedsAndStays)
{
    EXPECT_FALSE(Handler().IsAssetDownloaded("van_001"));
    EXPECT_EQ(Fetch("VAN_001"), Notes{"VAN_001 is here"});
    EXPECT_TRUE(Handler().IsAssetDownloaded("van_001"));
    EXPECT_FALSE(Handler().IsAssetDownloaded("bus_001"));
    EXPECT_TRUE(Handler().IsAssetPackDownloaded({"van_001"}));
    EXPECT_FALSE(Handler().IsAssetPackDownloaded({"van_001", "bus_001"}));
    EXPECT_TRUE(Handler().IsInAssetBundle("bus_001"));
    EXPECT_FALSE(Handler().IsInAssetBundle("tank_001"));
    const BundlePointer bundle = Handler().LoadedBundleOf("van_001");
    EXPECT_EQ(bundle->LoadAsset<Object>("van_001")->name, "Van");
    EXPECT_EQ(bundle->LoadAsset<TextAsset>("van_001")->text, "A van");
    EXPECT_EQ(bundle->LoadAsset<Object>("bus_001"), nullptr);

    resources::UnloadAll();
    Restart();
    net::SetOnline(false);
    EXPECT_EQ(resources::Load<Object>("Cars/van_001"), nullptr); // not before somebody asks for it
    ASSERT_TRUE(Begin());
    EXPECT_TRUE(Handler().IsAssetDownloaded("van_001"));
    EXPECT_EQ(Fetch("van_001"), Notes{"van_001 is here"});
    EXPECT_EQ(Handler().LoadedBundleOf("van_001")->LoadAsset<Object>("van_001")->name, "Van");
    EXPECT_EQ(Fetch("bus_001"), Notes{"bus_001: NetworkError"});
}

TEST_F(BundlesTest, ADamagedBundleIsFetchedAgain)
{
    std::string damaged = van;
    damaged[damaged.size() / 2] ^= 1;
    const std::string intruder = PackBundle({{"../../services.json", "{}"}});
    for (const std::string& bad :
         {damaged, van.substr(0, 20), std::string("<html>Log in first</html>"), intruder, std::string()})
    {
        server.answers["/Linux/van"].body = bad;
        EXPECT_EQ(Fetch("van_001"), Notes{"van_001: Error"});
        EXPECT_FALSE(Handler().isBundleDownloaded("van"));
    }
    EXPECT_FALSE(std::filesystem::exists(files::DataFolder() / "services.json"));
    server.answers["/Linux/van"].body = van;
    EXPECT_EQ(Fetch("van_001"), Notes{"van_001 is here"});
}

// As it ships now: the list names what each bundle must be.
TEST_F(BundlesTest, NoServerCanSendAnotherBundleThanTheListNames)
{
    const std::string other = PackBundle({{"Cars/van_001.template.json", R"({"name": "Another"})"}});
    const auto listed = [](const std::string& bundle, const char* needs) {
        return fmt::format(R"({{"needs": [{}], "size": {}, "sha256": "{}"}})", needs, bundle.size(), Sha256(bundle));
    };
    const auto list = [&](const std::string& wanted) {
        resources::UnloadAll();
        Restart();
        Write(
            "AssetBundles/Linux/Linux",
            PackBundle({{"AssetBundleManifest.json", fmt::format(R"({{"wheels": {}, "van": {}, "bus": []}})",
                                                                 listed(wheels, ""), listed(wanted, R"("wheels")"))}}));
        ASSERT_TRUE(Begin());
    };
    list(van);
    const std::string endless = van + std::string(3'000'000, 'x');
    for (const std::string& bad : {other, endless, std::string("<html>Log in first</html>")})
    {
        server.answers["/Linux/van"].body = bad;
        EXPECT_EQ(Fetch("van_001"), Notes{"van_001: Error"});
        EXPECT_FALSE(std::filesystem::exists(files::DataFolder() / "KRV/van"));
    }
    server.answers["/Linux/van"].body = van;
    EXPECT_EQ(Fetch("van_001"), Notes{"van_001 is here"});

    // A newer game wants another one: the old one serves until that is here, and is not lost to a lie.
    const auto name = [] { return Handler().LoadedBundleOf("van_001")->LoadAsset<Object>("van_001")->name; };
    const auto renew = [&] {
        const auto pack = Follow("all", Handler().LoadBundlePackRequest(std::vector<std::string>{"van"}, false));
        WaitFor([&] { return !notes.empty(); });
        return Taken().front();
    };
    for (const char* end : {"all: Error", "all is here"})
    {
        list(other);
        EXPECT_EQ(Fetch("van_001"), Notes{"van_001 is here"});
        EXPECT_EQ(name(), "Van");
        EXPECT_EQ(renew(), end);
        server.answers["/Linux/van"].body = other;
    }
    list(other);
    EXPECT_EQ(Fetch("van_001"), Notes{"van_001 is here"});
    EXPECT_EQ(name(), "Another");
}

TEST_F(BundlesTest, CarsStayWhenTheStudioMoves)
{
    Fetch("van_001");
    resources::UnloadAll();
    Restart();
    HttpServer moved;
    Handler().Initialize(moved.Address("/new"));
    WaitFor([] { return Handler().IsInitialised(); });
    EXPECT_TRUE(Handler().IsAssetDownloaded("van_001"));
    EXPECT_EQ(Fetch("van_001"), Notes{"van_001 is here"});
    Follow("all", Handler().LoadBundlePackRequest("CARS"));
    WaitFor([&] { return !notes.empty(); });
    EXPECT_EQ(Taken(), Notes{"all: NoConnectionToServer"}) << "it was asked for what may be newer";
    EXPECT_TRUE(Handler().IsAssetDownloaded("van_001"));
}

// Either would hold the game up, or end it.
TEST_F(BundlesTest, ATemplateWithoutEndIsLeftOut)
{
    std::string lamps = R"({"components": [{"type": "Light"})", nested = R"({"name": "Van", "set": )";
    for (int i = 0; i < 100'000; ++i) lamps += R"(,{"type": "Light"})", nested += '[';
    const std::pair<std::string, std::string> cars[] = {{"van", lamps + "]}"},
                                                        {"bus", nested + std::string(100'000, ']') + "}"}};
    for (const auto& [name, bad] : cars)
    {
        const std::string car = name + "_001";
        server.answers["/Linux/" + name].body = PackBundle({{"Cars/" + car + ".template.json", bad}});
        EXPECT_EQ(Fetch(car), Notes{car + " is here"});
        log::Capture log;
        EXPECT_EQ(Handler().LoadedBundleOf(car)->LoadAsset<Object>(car), nullptr);
        EXPECT_EQ(log.Count(log::Level::Error), 1);
    }
}

TEST_F(BundlesTest, NothingReplacesWhatTheGameHas)
{
    Write("resources/Wheels.template.json", R"({"name": "Own"})");
    EXPECT_EQ(Fetch("van_001"), Notes{"van_001 is here"});
    EXPECT_EQ(resources::Load<Object>("Wheels")->name, "Own");
}

TEST_F(BundlesTest, PacksComeOneAfterTheOtherAndEachIsStoppedAlone)
{
    server.answers["/Linux/van"] = {.body = van, .ends = HttpServer::Ends::Never};
    const auto first = Follow("van", Handler().LoadAssetRequest("van_001"));
    const auto second = Follow("bus", Handler().LoadAssetPackRequest({"bus_001"}));
    const auto third = Follow("all", Handler().LoadBundlePackRequest("CARS"));
    WaitFor([&] { return first->Progress() > 0.74f; });
    EXPECT_NEAR(first->Progress(), 0.75f, 0.01f);
    EXPECT_EQ(first->AssetDownloadStatus(), "1/2");
    EXPECT_EQ(second->PackDownloadStatus(), "0/2");
    EXPECT_EQ(Taken(), Notes{});
    third->Stop();
    EXPECT_EQ(Taken(), Notes{"all: Aborted"});
    first->Stop();
    WaitFor([] { return notes.size() == 2; });
    EXPECT_EQ(Taken(), (Notes{"van: Aborted", "bus is here"}));

    server.answers["/Linux/van"] = {.body = van};
    int64_t size = 0;
    Handler().LoadAssetPackRequest({"van_001"})->GetSize([](float) {}, [&](int64_t bytes) { size = bytes; });
    WaitFor([&] { return size != 0; });
    EXPECT_EQ(size, van.size() + wheels.size());
}

TEST_F(BundlesTest, ABundleGoesWithItsLastUser)
{
    Fetch("van_001");
    Fetch("bus_001"); // needs the wheels too
    Handler().UnloadBundle("van", false, true);
    EXPECT_EQ(Handler().LoadedBundle("van"), nullptr);
    EXPECT_NE(Handler().LoadedBundle("wheels"), nullptr);
    Handler().UnloadBundle("bus", false, true);
    EXPECT_EQ(Handler().LoadedBundle("wheels"), nullptr);

    Fetch("van_001");
    Handler().UnloadAllBundles("CARS");
    EXPECT_EQ(Handler().LoadedBundle("van"), nullptr);
}

// Older scenes know their bundles by name.
TEST_F(BundlesTest, ATemplateIsPutIntoTheSceneOnceItsBundleIsHere)
{
    auto& older = CreateObject("Older").Add<AssetBundleManagerNew>();
    older.StartRoutine(older.InstantiateGameObjectAsync("van", "van_001"));
    WaitFor([] { return FindObject("/Van(Clone)") != nullptr; });
}

TEST_F(BundlesTest, TheStoreDeliversBundlesToo)
{
    Write("resources/Linux/Configs/AssetHandlerConfig.asset.json",
          R"({"type": "AssetHandlerConfig", "assetDeliveryAgentType": "GOOGLE_PLAY_ASSET_DELIVERY"})");
    Write("packs/van/van", van);
    Write("packs/wheels/wheels", wheels);
    resources::UnloadAll();
    Restart();
    ASSERT_TRUE(Begin());
    EXPECT_FALSE(Handler().IsAssetDownloaded("van_001"));
    EXPECT_EQ(Fetch("van_001"), Notes{"van_001 is here"});
    EXPECT_TRUE(Handler().IsAssetDownloaded("van_001"));
    EXPECT_EQ(Fetch("bus_001"), Notes{"bus_001: PackUnavailable"});
}

TEST_F(BundlesTest, AStartWithoutSettingsOrManifestFailsAndMayBeTriedAgain)
{
    for (const char* missing : {"resources/Configs/DownloadConfig.asset.json",
                                "resources/Linux/Configs/AssetHandlerConfig.asset.json", "AssetBundles/Linux/Linux"})
    {
        resources::UnloadAll();
        Restart();
        std::filesystem::rename(folder / missing, folder / "away");
        EXPECT_FALSE(Begin()) << missing;
        EXPECT_EQ(Fetch("van_001"), Notes{"van_001: Manifest Not Loaded"});
        std::filesystem::rename(folder / "away", folder / missing);
        EXPECT_TRUE(Begin()) << missing;
    }
}

TEST(Sha256Test, KnowsItsEmptyShortAndPaddedInputs)
{
    EXPECT_EQ(Sha256(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    EXPECT_EQ(Sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    for (const auto& [length, hash] :
         {std::pair(55, "d5e285683cd4efc02d021a5c62014694958901005d6f71e89e0989fac77e4072"),
          {56, "04c26261370ee7541549d16dee320c723e3fd14671e66a099afe0a377c16888e"},
          {64, "7ce100971f64e7001e8fe5a51973ecdfe1ced42befe7ee8d5fd6219506b5393c"},
          {1000, "44f8354494a5ba03ba1792a8d3e9c534c47a9181980fde7a3f44b06ef2ae7c7f"}})
        EXPECT_EQ(Sha256(std::string(static_cast<size_t>(length), 'x')), hash) << length;
}
