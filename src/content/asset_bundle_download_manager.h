// Cars that are downloaded: whether they are here, and how to get them. A car that the game has anyway comes from there.
//
//     AssetBundleDownloadManager::LoadCarAsset("ts_con_012", [](Object& prefab) { Instantiate(prefab); });
#pragma once

#include "content/bundles/pack_requests.h"
#include "framework/game/singleton.h"

class AssetBundleDownloadManager : public SingletonPersistant<AssetBundleDownloadManager>
{
    COMPONENT(AssetBundleDownloadManager)

public:
    using CarLoaded = std::function<void(Object& prefab)>;
    using LoadFailed = std::function<void()>;

    static constexpr const char* DLC_CARS_PACKAGE = "DLC_CARS";

    // Cars that were downloaded earlier are not here yet: the game has just been started.
    static bool IsStarting() { return Instance() && Instance()->awaited > 0; }
    static bool IsCarDownloaded(const std::string& carName);
    // In a later frame, and without a window.
    static void LoadCarAsset(const std::string& carName, CarLoaded OnCarAssetLoaded, LoadFailed OnLoadFailed = {});
    // Behind a window with its progress, which also says what went wrong. The first of them is handed over; the others are here when
    // the player comes to them.
    static void LoadCars(const std::vector<std::string>& carNames, CarLoaded OnCarsLoaded = {},
                         LoadFailed OnLoadFailed = {});

    // All that a package has and the player lacks, behind a window with its size. Goes on by itself after a lost connection.
    static void StartDownloadingContent(const std::string& contentName, std::function<void()> OnDownloadComplete,
                                        LoadFailed OnDownloadFailed);
    static void GetSizeOfDownloadContent(const std::string& contentName,
                                         std::function<void(int64_t)> OnContentSizeReceived,
                                         LoadFailed OnFailed); // in bytes, behind a window
    static void DownloadCar(const std::string& name); // without a window; a lost connection is told all the same
    // Scenes that stand in bundles: once these are here, they can be loaded as any other.
    static void LoadScenes(const std::vector<std::string>& sceneNames, std::function<void()> OnSceneBundleLoaded,
                           LoadFailed OnSceneBundleLoadFailed);
    void LoadScene(const std::string& sceneName);
    void DownloadCars() { StartDownloadingContent(DLC_CARS_PACKAGE, {}, {}); } // for a button of a scene

    // All cars that are missing, while the player does something else. Those that are waited for come first.
    static void StartBackgroundDownloadingDLCCars();
    static void StopBackgroundDownloadingDLCCars();

    static void StopDownloads();
    static void DeleteAssetBundleCache();

private:
    void OnStart() override;
    void Initialise();
    void TakeAddress();
    void TakeDownloadedCars();
    static void AttemptToStartDownloadingContent();
    void StartFailed();
    void GoOnInBackground();
    static void PauseBackground();

    float pause = 1; // seconds until the next start, after one that failed
    // Which cars are here is not known before the start has ended, and each car that was downloaded earlier has been opened.
    int awaited = 1;
    bool isBackgroundWanted = false;
    std::shared_ptr<BundlePackRequest> garageBackgroundDownloadRequest;
};
