#include "older/services/asset_bundle_manager_new.h"

#include "content/bundles/asset_handler.h"
#include "core/state/remote_values.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "platform/settings.h"

SCENE_FIELDS(AssetBundleManagerNew, version, downloadPercentage, _myPrefab)
SCENE_OPERATIONS(AssetBundleManagerNew, DownloadCarAssets, DownloadAssets, StopDownload)

void AssetBundleManagerNew::GameSetup()
{
    SingletonPersistant::GameSetup();
    if (platform::Settings().content.empty()) return;
    for (auto& [url, path] : {std::pair(&snowUrl, "snow"), {&rainUrl, "rain"}, {&carsUrl, "cars"}})
        if (url->empty()) *url = KRVGameConstants::ContentAddress(std::string("/content/yvb/Android/packs/") + path);
}

void AssetBundleManagerNew::OnStart()
{
    if (isCarPackDownloaded && !carsUrl.empty()) DownloadCarAssets();
}

void AssetBundleManagerNew::OnFrame()
{
    if (download) downloadPercentage = static_cast<int>(download->Progress() * 100);
}

void AssetBundleManagerNew::DownloadCarAssets(const std::string& url, int version)
{
    StartRoutine(downloadCarsAssetBundle(url, version));
}

void AssetBundleManagerNew::DownloadAssets(const std::string& url, int version)
{
    StartRoutine(downloadAssetBundle(url, version));
}

void AssetBundleManagerNew::StopDownload()
{
    if (const auto stopped = std::exchange(download, nullptr)) stopped->Abort();
}

Routine AssetBundleManagerNew::downloadAssetBundle(std::string url, int version)
{
    const std::string file = packs::CachedFile(url, version);
    bundle = nullptr;
    if (!packs::IsHere(file))
    {
        const auto transfer = download = std::make_shared<packs::Transfer>();
        co_await packs::Fetch(url, file, {}, transfer);
        if (download == transfer) download = nullptr;
        if (!transfer->error.empty())
        {
            log::Error("WWW download:{}", transfer->error);
            co_return;
        }
        downloadPercentage = 100;
    }
    co_await AssetBundleRefManager::OpenInBackground(file, version);
    bundle = AssetBundleRefManager::OpenBundle(file, version);
    if (!bundle)
    {
        packs::Delete(file); // damaged: it has to come anew
        co_return;
    }
    for (const auto& [weather, key] : {std::pair(snowUrl, "snowDownloaded"), {rainUrl, "rainDownloaded"}})
        if (url == weather) Stored<bool>(key, false) = true;
}

Routine AssetBundleManagerNew::downloadCarsAssetBundle(std::string url, int version)
{
    co_await downloadAssetBundle(url, version);
    if (!bundle) co_return;
    isCarPackDownloaded = true;
    if (const auto* cars = bundle->LoadAsset<Object>("all cars")) Instantiate(*cars);
}

BundlePointer AssetBundleManagerNew::getAssetBundle(const std::string& url, int version)
{
    return AssetBundleRefManager::OpenBundle(packs::CachedFile(url, version), version);
}

void AssetBundleManagerNew::Unload(const std::string& url, int version, bool allObjects)
{
    AssetBundleRefManager::Unload(packs::CachedFile(url, version), version, allObjects);
}

Routine AssetBundleManagerNew::InstantiateGameObjectAsync(std::string assetBundleName, std::string assetName)
{
    AssetHandler& handler = AssetHandler::Instance();
    const double begin = time::RealNow();
    if (handler.IsInitialised() && !handler.LoadedBundle(assetBundleName))
    {
        const auto request = handler.LoadBundleRequest(assetBundleName);
        request->Send();
        const IRequest* sent = request.get();
        co_await Until([sent] { return sent->IsCompleted() || sent->IsFailed(); });
    }
    const BundlePointer loaded = handler.LoadedBundle(assetBundleName);
    const auto* found = loaded ? loaded->LoadAsset<Object>(assetName) : nullptr;
    if (found) Instantiate(*found);
    log::Info("{} {} loaded successfully in {} seconds", assetName, found ? "was" : "was not", time::RealNow() - begin);
}
