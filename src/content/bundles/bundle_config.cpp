/*
 * Answers questions about the bundle configs by searching their lists.
 */
#include "content/bundles/bundle_config.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(AssetNameBundleRef, assetName, bundleName)
SCENE_FIELDS(BundlePackageConfig, packageName, downloadLocation, bundleNames, assetNameBundleNamePair)
SCENE_FIELDS(AssetHandlerConfig, bundlePackagePriority, manifestLocation, assetDeliveryAgentType, clientFolderName)

std::vector<std::string> BundlePackageConfig::AssetNames() const
{
    std::vector<std::string> names;
    for (const auto& pair : assetNameBundleNamePair) names.push_back(pair.assetName);
    return names;
}

bool BundlePackageConfig::Holds(const std::string& bundleName) const
{
    // A count above zero turns into true, so a name that is listed twice still gives true.
    return std::ranges::count(bundleNames, bundleName);
}

BundlePackageConfig::Locations AssetHandlerConfig::ManifestLocation() const
{
    // With the store as agent, a manifestLocation of REMOTE is overruled.
    const bool isFromStore = assetDeliveryAgentType == AssetDeliveryAgentTypes::GOOGLE_PLAY_ASSET_DELIVERY;
    return isFromStore ? BundlePackageConfig::CLIENT : manifestLocation;
}

int AssetHandlerConfig::GetPriority(const BundlePackageConfig& package) const
{
    // Compares addresses, not contents: an equal copy of a listed package gives 0. In a list of
    // three, the last one gives 2 + 1 = 3.
    const auto found = std::ranges::find(bundlePackagePriority, &package, &Ref<BundlePackageConfig>::Get);
    return found == bundlePackagePriority.end() ? 0 : static_cast<int>(found - bundlePackagePriority.begin()) + 1;
}
