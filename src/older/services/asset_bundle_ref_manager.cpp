#include "older/services/asset_bundle_ref_manager.h"

#include "content/bundles/asset_handler.h"
#include "engine/core/log.h"

namespace
{

std::string KeyOf(const std::string& url, int version) { return url + std::to_string(version); }

std::string FileNameOf(const std::string& url) { return std::filesystem::path(url).filename().string(); }

auto FindByName(const std::string& name)
{
    return std::ranges::find_if(AssetBundleRefManager::dictAssetBundleRefs,
                                [&](const auto& entry) { return FileNameOf(entry.second.url) == name; });
}

}

BEFORE_FIRST_SCENE([] { AssetBundleRefManager::UnloadAll(); })

bool AssetBundleRefManager::hasAssetBundle(const std::string& url, int version)
{
    return dictAssetBundleRefs.contains(KeyOf(url, version));
}

BundlePointer AssetBundleRefManager::getAssetBundle(const std::string& url, int version)
{
    const auto found = dictAssetBundleRefs.find(KeyOf(url, version));
    return found == dictAssetBundleRefs.end() ? downloadAssetBundle(url, version) : found->second.assetBundle;
}

BundlePointer AssetBundleRefManager::downloadAssetBundle(const std::string& url, int version)
try
{
    // Today's loader unpacks a bundle of the same name beside it.
    const std::string unpacked = fmt::format("older/{}_{}", FileNameOf(url), version);
    const BundlePointer bundle = AssetBundle::Unpack(url, unpacked);
    bundle->Open();
    dictAssetBundleRefs[KeyOf(url, version)] = {bundle, version, url};
    return bundle;
}
catch (const std::exception& error)
{
    log::Error("{}: {}", url, error.what());
    return nullptr;
}

void AssetBundleRefManager::Unload(const std::string& url, int version, bool allObjects)
{
    const auto found = dictAssetBundleRefs.find(KeyOf(url, version));
    if (found == dictAssetBundleRefs.end()) return;
    found->second.assetBundle->Close();
    dictAssetBundleRefs.erase(found);
    if (allObjects) resources::UnloadUnused();
}

void AssetBundleRefManager::UnloadAll()
{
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
