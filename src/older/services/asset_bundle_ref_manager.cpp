#include "older/services/asset_bundle_ref_manager.h"

#include "content/bundles/asset_handler.h"
#include "engine/core/log.h"
#include "engine/core/workers.h"

namespace
{

std::string KeyOf(const std::string& url, int version) { return url + std::to_string(version); }

std::string FileNameOf(const std::string& url) { return std::filesystem::path(url).filename().string(); }

// Today's loader unpacks a bundle of the same name beside it.
std::string PlaceOf(const std::string& url, int version)
{
    return fmt::format("older/{}_{}", FileNameOf(url), version);
}

std::map<std::string, bool> beingUnpacked; // by key; false: nobody wants it any more

struct UnpackedPack
{
    BundlePointer bundle;
    std::string error;
};

UnpackedPack UnpackPack(const std::string& url, int version)
try
{
    return {AssetBundle::Unpack(url, PlaceOf(url, version)), ""};
}
catch (const std::exception& error)
{
    return {nullptr, error.what()};
}

BundlePointer OpenPack(const std::string& url, int version, const UnpackedPack& unpacked)
{
    if (!unpacked.bundle)
    {
        log::Error("{}: {}", url, unpacked.error);
        return nullptr;
    }
    unpacked.bundle->Open();
    AssetBundleRefManager::dictAssetBundleRefs[KeyOf(url, version)] = {unpacked.bundle, version, url};
    return unpacked.bundle;
}

auto FindByName(const std::string& name)
{
    return std::ranges::find_if(AssetBundleRefManager::dictAssetBundleRefs,
                                [&](const auto& entry) { return FileNameOf(entry.second.url) == name; });
}

}

BEFORE_FIRST_SCENE([] {
    AssetBundleRefManager::UnloadAll();
    beingUnpacked.clear();
})

bool AssetBundleRefManager::hasAssetBundle(const std::string& url, int version)
{
    return dictAssetBundleRefs.contains(KeyOf(url, version));
}

BundlePointer AssetBundleRefManager::OpenBundle(const std::string& url, int version)
{
    const auto found = dictAssetBundleRefs.find(KeyOf(url, version));
    return found == dictAssetBundleRefs.end() ? nullptr : found->second.assetBundle;
}

BundlePointer AssetBundleRefManager::getAssetBundle(const std::string& url, int version)
{
    return hasAssetBundle(url, version) ? OpenBundle(url, version) : downloadAssetBundle(url, version);
}

BundlePointer AssetBundleRefManager::downloadAssetBundle(const std::string& url, int version)
{
    return OpenPack(url, version, UnpackPack(url, version));
}

Routine AssetBundleRefManager::OpenInBackground(std::string url, int version)
{
    const std::string key = KeyOf(url, version);
    const std::string* const wanted = &key;
    const auto isDone = [wanted] { return !beingUnpacked.contains(*wanted); };
    co_await Until(isDone);
    if (dictAssetBundleRefs.contains(key)) co_return;
    beingUnpacked[key] = true;
    RunInBackground([url, version] { return UnpackPack(url, version); },
                    [url, version, key](const UnpackedPack& unpacked) {
                        const auto unpacking = beingUnpacked.extract(key);
                        if (unpacking && unpacking.mapped()) OpenPack(url, version, unpacked);
                    });
    co_await Until(isDone);
}

void AssetBundleRefManager::Unload(const std::string& url, int version, bool allObjects)
{
    const std::string key = KeyOf(url, version);
    if (const auto unpacking = beingUnpacked.find(key); unpacking != beingUnpacked.end()) unpacking->second = false;
    const auto found = dictAssetBundleRefs.find(key);
    if (found == dictAssetBundleRefs.end()) return;
    found->second.assetBundle->Close();
    dictAssetBundleRefs.erase(found);
    if (allObjects) resources::UnloadUnused();
}

void AssetBundleRefManager::UnloadAll()
{
    for (auto& [key, isWanted] : beingUnpacked) isWanted = false;
    if (dictAssetBundleRefs.empty()) return;
    for (const auto& [key, entry] : dictAssetBundleRefs) entry.assetBundle->Close();
    dictAssetBundleRefs.clear();
    resources::UnloadUnused();
}

bool AssetBundleRefManager::isAssetBundleLoaded(const std::string& name)
{
    return FindByName(name) != dictAssetBundleRefs.end() || AssetHandler::Instance().LoadedBundle(name);
}

void AssetBundleRefManager::UnloadByName(const std::string& name)
{
    if (const auto found = FindByName(name); found != dictAssetBundleRefs.end())
        Unload(std::string(found->second.url), found->second.version, false);
}
