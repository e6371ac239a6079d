// Packs of older versions, each with much in it: weather, and all cars at once.
#pragma once

#include "engine/storage/stored.h"
#include "framework/game/singleton.h"
#include "older/services/asset_bundle_ref_manager.h"
#include "older/services/pack_files.h"

class AssetBundleManagerNew : public SingletonPersistant<AssetBundleManagerNew>
{
    COMPONENT(AssetBundleManagerNew)

public:
    static inline std::string snowUrl, rainUrl, carsUrl; // empty for a game that has no server

    enum class allAssetBundleType { none, snow, rain, city };
    using AssetBundleRef = AssetBundleRefManager::AssetBundleRef;
    static inline auto& dictAssetBundleRefs = AssetBundleRefManager::dictAssetBundleRefs; // one table for both

    static inline Stored<bool> isCarPackDownloaded{"carPack", false}; // then the cars are there from the start on

    // What was downloaded once comes from the disk.
    void DownloadCarAssets(const std::string& url = carsUrl, int version = 1); // and puts "all cars" into the scene
    void DownloadAssets(const std::string& url, int version = 1);
    void StopDownload();
    int version = 1, downloadPercentage = 0;
    BundlePointer bundle; // the last one that came
    Ref<Object> _myPrefab;

    static BundlePointer getAssetBundle(const std::string& url, int version); // none where it isn't open
    static void Unload(const std::string& url, int version, bool allObjects);

    // A template out of a bundle that today's loader knows.
    Routine InstantiateGameObjectAsync(std::string assetBundleName, std::string assetName);

private:
    void GameSetup() override;
    void OnStart() override;
    void OnFrame() override;
    Routine downloadAssetBundle(std::string url, int version);
    Routine downloadCarsAssetBundle(std::string url, int version);

    std::shared_ptr<packs::Transfer> download; // while one is on its way
};
