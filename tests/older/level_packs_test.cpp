// Cars as older versions download them, from a server on this machine.

#include "content/bundles/asset_handler.h"
#include "content/transfer/sha256.h"
#include "core/state/cars.h"
#include "engine/storage/files.h"
#include "older/services/asset_bundle_manager_new.h"
#include "older/services/level_pack_manager.h"
#include "play/level/game_play_manager.h"
#include "services/firebase_initialize.h"
#include "support/absent_car.h"
#include "support/scripted_services.h"
#include "support/started_level.h"
#include "vehicle/driving/vehicle_control.h"

namespace
{

// The server offers two packs, the van and the wheels that it needs, and a list that describes
// them. The members below are built before the body of the constructor runs, so the pack of the
// van is ready to be served there.
class LevelPacksTest : public AbsentCarTest
{
protected:
    LevelPacksTest() : AbsentCarTest("van")
    {
        CarsAre("van_1");
        Write("resources/CarData.asset.json", R"({"type": "CarData", "txtCD": "Cars"})");
        WriteScene("Garage", R"({"components": [{"type": "CarDynamicData", "localCarDataSO": "CarData"}]},
                                {"components": [{"type": "LevelPackManager"}]})");
        LevelPackManager::Level_Pack_URL = server.Address("/packs/");
        Serve("wheels", PackBundle({{"Wheels.template.json", R"({"name": "Wheels"})"}}));
        Serve("van", van);
        List(van);
        // This comes last, because the manager fetches its list while the scene runs. The files,
        // the address and the answers have to be in place by then.
        Open();
    }

    // Only the van is marked as a car to download. The name of its asset is what changes when a
    // newer one is offered, as from "van_1" to "van_2".
    void CarsAre(const std::string& vansAsset)
    {
        Write("resources/Cars.json", fmt::format(R"({{"Cardata": [{{"Name": "small", "No": 1}},
            {{"Name": "van", "No": 2, "IsAB": 1, "A_name": "{}"}}]}})",
                                                 vansAsset));
    }
    // An answer is replaced as a whole, so serving a name again also undoes an ending that a test
    // has set for it.
    void Serve(const std::string& name, const std::string& body) { server.answers["/packs/" + name] = {.body = body}; }
    // What the server says that its van is.
    void List(const std::string& pack, const std::string& needs = "wheels")
    {
        // Size and hash are those of the pack that is passed in. Serving another body without
        // listing it too makes the two disagree, and the download is refused.
        const std::string list =
            fmt::format(R"({{"wheels": [], "van": {{"needs": ["{}"], "size": {}, "sha256": "{}"}}}})", needs,
                        pack.size(), Sha256(pack));
        // The list is a pack itself and is asked for by the name of the platform.
        Serve("Linux", PackBundle({{"AssetBundleManifest.json", list}}));
    }
    void Open()
    {
        KRVFirebaseInitialize::FirebaseDependenciesChecked = true;
        LoadScene("Garage");
        Seconds(3); // it asks for its list after one
    }
    static LevelPackManager& Packs() { return *LevelPackManager::Instance(); }
    bool Becomes(int status)
    {
        // Index 0 is the van, as it is the single entry of packNames.
        return WaitFor([status] { return Packs().GetPackStatus(0) == status; });
    }
    // Its name, or "none".
    std::string Loaded()
    {
        std::string name;
        Packs().LoadAsset("van", false, [&](const Object* prefab) { name = prefab ? prefab->name : "none"; });
        WaitFor([&] { return !name.empty(); });
        return name;
    }
    int Asked(const std::string& name)
    {
        return static_cast<int>(std::ranges::count_if(server.Requests(), [&](const std::string& request) {
            // The space after the name ends the path in the request, so that a longer name with
            // the same beginning isn't counted.
            return request.starts_with("GET /packs/" + name + " ");
        }));
    }

    // How often the log of a crash report tells it.
    int Told(const std::string& line) const
    {
        return static_cast<int>(std::ranges::count_if(services.analytics.crashLog, [&](const std::string& each) {
            // The underscore before the line matters: without it, "Pack Success: " would also be
            // found within "LevelPack Success: ".
            return each.find("_" + line + LevelPackManager::Level_Pack_URL) != std::string::npos;
        }));
    }

    ScriptedServices services;
    // The van is built on the template "Wheels", which is in the other pack. It can't be made
    // unless that one has been loaded too.
    const std::string van = PackBundle({{"CarsPrefab/van.template.json", R"({"template": "Wheels", "name": "Van"})"}});
};

}

TEST_F(LevelPacksTest, ACarComesWithWhatItNeedsAndIsThereAfterARestart)
{
    EXPECT_EQ(Packs().packNames, std::vector<std::string>{"van"});
    EXPECT_EQ(Loaded(), "none") << "it was never asked for";
    // Downloading and loading are two steps: this brings the pack and what it needs to the disk,
    // and LoadBundle below takes it into memory.
    Packs().DownloadLoadBundleFromCacheInv("van");
    EXPECT_EQ(Packs().GetPackStatus(0), LevelPackManager::IS_DOWNLOADING);
    EXPECT_TRUE(Becomes(LevelPackManager::IS_DOWNLOADED));
    EXPECT_TRUE(Packs().IsBundleDownloadedOnDisk("wheels"));
    for (const char* line : {"LevelPack Success: ", "dependencies success: ", "Pack Request: ", "Pack Success: "})
        EXPECT_EQ(Told(line), 1) << line;

    int told = 0;
    // The listener is added before the load, so that a notice given at once is counted as well.
    AssetHandler::Instance().OnBundleLoaded.Add(nullptr, [&] { ++told; });
    Packs().LoadBundle("van");
    EXPECT_TRUE(Becomes(LevelPackManager::IS_LOADED_IN_MEMORY));
    EXPECT_EQ(told, 1) << "the garage shows the car that it lacked";
    EXPECT_EQ(resources::Load<Object>("CarsPrefab/van")->name, "Van");
    EXPECT_EQ(Loaded(), "Van");
    EXPECT_EQ(KRVGameConstants::DownloadedCarCount, 1);
    EXPECT_TRUE(AssetBundleRefManager::isAssetBundleLoaded("van"));
    Packs().UnloadAB_bundle("van");
    EXPECT_FALSE(AssetBundleRefManager::isAssetBundleLoaded("van"));

    // Whatever is in memory is dropped and the network is switched off, so the van can only come
    // from the disk. The single request at the end confirms it.
    resources::UnloadAll();
    Restart();
    net::SetOnline(false);
    Open();
    EXPECT_EQ(Loaded(), "Van");
    EXPECT_EQ(Asked("van"), 1);
}

TEST_F(LevelPacksTest, WhatIsNotThePackThatWasListedIsRefused)
{
    std::string damaged = van;
    // One bit in the middle is flipped. The size stays as listed, so only the hash can tell the
    // difference.
    damaged[damaged.size() / 2] ^= 1;
    const std::string other = PackBundle({{"CarsPrefab/van.template.json", R"({"name": "Another"})"}});
    // The second is a sound pack with other contents, the third a page such as a network with a
    // login sends in place of the file.
    for (const std::string& bad : {damaged, other, std::string("<html>Log in first</html>")})
    {
        Serve("van", bad);
        // The log grows over the three passes, so each one waits for the count to rise above what
        // it was before.
        const int refused = Told("Pack Error: ");
        Packs().DownloadLoadBundleFromCacheInv("van");
        EXPECT_TRUE(WaitFor([&] { return Told("Pack Error: ") > refused; }));
        EXPECT_EQ(Packs().GetPackStatus(0), LevelPackManager::NOT_DOWNLOADED);
        EXPECT_FALSE(Packs().IsBundleDownloadedOnDisk("van"));
    }
    // Size and hash are right this time, and only the name of the needed pack is wrong, as it
    // leads out of the folder. It has to be refused before anything is requested for it.
    List(van, "../../save");
    Restart();
    Open();
    Packs().DownloadLoadBundleFromCacheInv("van");
    EXPECT_TRUE(WaitFor([&] { return Told("dependencies error: ") > 0; }));
    for (const std::string& request : server.Requests()) EXPECT_EQ(request.find("save"), std::string::npos);
}

TEST_F(LevelPacksTest, AChangedCarComesAnew)
{
    Packs().DownloadLoadBundleFromCacheInv("van");
    EXPECT_TRUE(Becomes(LevelPackManager::IS_DOWNLOADED));
    const std::string newer = PackBundle({{"CarsPrefab/van.template.json", R"({"name": "Newer van"})"}});
    Serve("van", newer);
    // The list has to change together with the pack, or the newer van would be refused as not the
    // listed one.
    List(newer);
    CarsAre("van_2");
    resources::UnloadAll();
    Restart();
    Open();
    // No download is asked for after the restart: loading the car is enough to fetch the newer
    // one. The first request was for the old van, the second for this one.
    EXPECT_EQ(Loaded(), "Newer van");
    EXPECT_EQ(Asked("van"), 2);
}

TEST_F(LevelPacksTest, ACarMayBeAskedForBeforeItIsHere)
{
    std::string name;
    // Nothing has been downloaded before, so the routine has to fetch the pack before it can call
    // back with the prefab. Loading alone would give "none" here.
    Packs().StartRoutine(Packs().DownloadAssetToPersistentDataPath(
        0, false, [&](const Object* prefab) { name = prefab ? prefab->name : "none"; }));
    EXPECT_TRUE(WaitFor([&] { return !name.empty(); }));
    EXPECT_EQ(name, "Van");
}

TEST_F(LevelPacksTest, WhoCallsItOffMayBeginAgain)
{
    // An answer that never ends keeps the download under way, which leaves time to call it off
    // after more than 0.4 of it has arrived.
    server.answers["/packs/van"].ends = HttpServer::Ends::Never;
    Packs().DownloadLoadBundleFromCacheInv("van");
    EXPECT_TRUE(WaitFor([] { return Packs().DloadProgress("van") > 0.4f; }));
    Packs().CancelDownload(0);
    EXPECT_EQ(Packs().GetPackStatus(0), LevelPackManager::NOT_DOWNLOADED);
    // A progress of -1 means that no download is running for this pack.
    EXPECT_EQ(Packs().DloadProgress("van"), -1);
    // The wait gives a download that wasn't really stopped the time to leave its file behind.
    Seconds(1);
    EXPECT_FALSE(Packs().IsBundleDownloadedOnDisk("van"));

    Serve("van", van);
    Packs().DownloadLoadBundleFromCacheInv("van");
    EXPECT_TRUE(Becomes(LevelPackManager::IS_DOWNLOADED));
    // This takes even a finished pack off the disk again.
    Packs().SetStatusofCancelledCars("van");
    EXPECT_FALSE(Packs().IsBundleDownloadedOnDisk("van"));
}

TEST_F(LevelPacksTest, APackWithAllCarsStandsInTheSceneAgainAfterARestart)
{
    Serve("cars", PackBundle({{"all cars.template.json", R"({"name": "All cars"})"}}));
    AssetBundleManagerNew::carsUrl = server.Address("/packs/cars");
    // This replaces the garage of the fixture by one with just the manager that loads all cars as
    // a single pack.
    WriteScene("Garage", R"({"components": [{"type": "AssetBundleManagerNew"}]})");
    Open();
    EXPECT_FALSE(FindObject("/All cars(Clone)"));
    AssetBundleManagerNew::Instance()->DownloadCarAssets();
    EXPECT_TRUE(WaitFor([] { return FindObject("/All cars(Clone)") != nullptr; }));
    EXPECT_TRUE(AssetBundleManagerNew::getAssetBundle(AssetBundleManagerNew::carsUrl, 1));

    Restart();
    // Offline and without another call to DownloadCarAssets, the cars have to come from what was
    // stored, and the manager has to put them into the scene by itself.
    net::SetOnline(false);
    Open();
    EXPECT_TRUE(WaitFor([] { return FindObject("/All cars(Clone)") != nullptr; }));
}

// As an older loader hands it over.
TEST_F(StartedLevel, ACarThatComesDuringTheIntroductionIsDriven)
{
    log::Capture log;
    const std::string start = "/Intro/Panel/Start";
    scenes::Load("Level_2");
    // The button may exist while something still covers it, so both are waited for before the car
    // is exchanged.
    ASSERT_TRUE(WaitUntil([&] { return FindObject(start) && ui::ObstacleTo(start).empty(); }));
    GamePlayManager& level = *GamePlayManager::Instance();
    // The place is noted before the exchange, because myCar is another car afterwards.
    const Vector3 place = level.myCar->Owner().Position();
    level.InstantiateAssetBundleCar("ts_con_012");
    Seconds(1);
    EXPECT_EQ(KRVGameConstants::CurrentCar.Get(), "ts_con_012");
    EXPECT_LT(glm::distance(level.myCar->Owner().Position(), place), 0.5f) << "the other one has made room";

    Press("Return");
    ASSERT_TRUE(WaitUntil([] { return ui::IsShown(*FindObject("/HUD/Controls/LeftHand/Accelerator")); }));
    for (const char* key : {"G", "X"}) Press(key); // belt, engine
    // The key is held down and not released, so the car is still moving when the next one is
    // handed over.
    input::SendKey("Up", true);
    Seconds(3);
    EXPECT_GT(level.myCar->speed, 5);
    level.InstantiateAssetBundleCar("ts_suv_002");
    Frames(2);
    EXPECT_EQ(KRVGameConstants::CurrentCar.Get(), "ts_con_012") << "nobody changes cars under way";
    // The log is captured from the start, so a warning from loading, exchanging or driving fails
    // the test too.
    for (const log::Capture::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
}
