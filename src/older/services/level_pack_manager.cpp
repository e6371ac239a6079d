#include "older/services/level_pack_manager.h"

#include "content/bundles/asset_handler.h"
#include "engine/core/field_types.h"

SCENE_FIELDS(LevelPackManager)
SCENE_OPERATIONS(LevelPackManager, DownloadLoadBundleFromCacheInv, CancelDownload, ClearCache)
SCENE_FIELDS(AssetBundleManagerNew)
SCENE_OPERATIONS(AssetBundleManagerNew, DownloadCarAssets, StopDownload)

std::vector<std::string> LevelPackManager::packNames()
{
    return AssetHandler::Instance().AssetNames(AssetBundleDownloadManager::DLC_CARS_PACKAGE);
}

LevelPackManager::PackStatus LevelPackManager::GetPackStatus(int packIndex) const
{
    const std::string car = packNames().at(static_cast<size_t>(packIndex));
    if (AssetBundleDownloadManager::IsCarDownloaded(car)) return IS_LOADED_IN_MEMORY;
    if (onTheirWay.contains(car)) return IS_DOWNLOADING;
    return IsBundleDownloadedOnDisk(car) ? IS_DOWNLOADED : NOT_DOWNLOADED;
}

bool LevelPackManager::IsBundleDownloadedOnDisk(const std::string& carName) const
{
    return AssetHandler::Instance().IsAssetDownloaded(carName);
}

void LevelPackManager::DownloadLoadBundleFromCacheInv(const std::string& carName)
{
    LoadAsset(carName, [](Object&) {});
}

void LevelPackManager::LoadAsset(const std::string& carName, AssetBundleDownloadManager::CarLoaded callback)
{
    onTheirWay.insert(carName);
    const auto ended = [self = Ref(this), carName] {
        if (self) self->onTheirWay.erase(carName);
    };
    AssetBundleDownloadManager::LoadCarAsset(
        carName,
        [=](Object& prefab) {
            ended();
            callback(prefab);
        },
        ended);
}
