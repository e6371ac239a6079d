// The older names under which data may still ask for cars that are downloaded. AssetBundleDownloadManager does the work.
#pragma once

#include "content/asset_bundle_download_manager.h"

class LevelPackManager : public SingletonPersistant<LevelPackManager>
{
    COMPONENT(LevelPackManager)

public:
    enum PackStatus : int { NOT_DOWNLOADED, IS_DOWNLOADING, IS_DOWNLOADED, IS_LOADED_IN_MEMORY };

    static std::vector<std::string> packNames(); // the cars; a pack's index is its place here
    PackStatus GetPackStatus(int packIndex) const;
    bool IsBundleDownloadedOnDisk(const std::string& carName) const;

    void DownloadLoadBundleFromCacheInv(const std::string& carName);
    void LoadAsset(const std::string& carName, AssetBundleDownloadManager::CarLoaded callback);
    void CancelDownload() { AssetBundleDownloadManager::StopDownloads(); }
    void ClearCache() { AssetBundleDownloadManager::DeleteAssetBundleCache(); }

private:
    std::set<std::string> onTheirWay;
};

// All of them at once.
class AssetBundleManagerNew : public SingletonPersistant<AssetBundleManagerNew>
{
    COMPONENT(AssetBundleManagerNew)

public:
    void DownloadCarAssets() { AssetBundleDownloadManager::StartBackgroundDownloadingDLCCars(); }
    void StopDownload() { AssetBundleDownloadManager::StopBackgroundDownloadingDLCCars(); }
};
