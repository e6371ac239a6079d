#include "content/asset_bundle_download_manager.h"

#include "engine/core/assets.h"

namespace
{
Object* Template(const std::string& carName) { return resources::Load<Object>("CarsPrefab/" + carName); }

Routine Deliver(std::string carName, std::function<void(Object&)> loaded, std::function<void()> failed)
{
    co_await NextFrame();
    if (Object* prefab = Template(carName))
        loaded(*prefab);
    else if (failed)
        failed();
}
}

bool AssetBundleDownloadManager::IsCarDownloaded(const std::string& carName) { return Template(carName); }

void AssetBundleDownloadManager::LoadCarAsset(const std::string& carName,
                                              std::function<void(Object& prefab)> OnCarAssetLoaded,
                                              std::function<void()> OnLoadFailed)
{
    Detach(Deliver(carName, std::move(OnCarAssetLoaded), std::move(OnLoadFailed)));
}
