// Which bundles there are, what is in them, and where they come from. All of it ships with the game.
#pragma once

#include "engine/core/assets.h"

enum class AssetDeliveryAgentTypes {
    CONTENT_DELIVERY,           // a server of the studio's
    GOOGLE_PLAY_ASSET_DELIVERY, // the store
};

struct AssetNameBundleRef
{
    std::string assetName, bundleName;
};

// Bundles that belong together: Linux/Configs/BundlePackages/.
class BundlePackageConfig : public DataAsset
{
    SCENE_CLASS(BundlePackageConfig)

public:
    static constexpr std::string_view ResourcePath = "Configs/BundlePackages";
    enum Locations : int { CLIENT, REMOTE }; // shipped with the game; fetched when it is wanted

    std::string packageName;
    Locations downloadLocation = CLIENT;
    std::vector<std::string> bundleNames;
    std::vector<AssetNameBundleRef> assetNameBundleNamePair;

    std::vector<std::string> AssetNames() const;
    bool Holds(const std::string& bundleName) const;
};

class AssetHandlerConfig : public DataAsset
{
    SCENE_CLASS(AssetHandlerConfig)

public:
    static constexpr std::string_view ResourcePath = "Configs/AssetHandlerConfig";

    std::vector<Ref<BundlePackageConfig>> bundlePackagePriority; // the most urgent first
    BundlePackageConfig::Locations manifestLocation = BundlePackageConfig::CLIENT;
    AssetDeliveryAgentTypes assetDeliveryAgentType = AssetDeliveryAgentTypes::CONTENT_DELIVERY;
    std::string clientFolderName = "AssetBundles"; // in assets/

    // The store delivers no manifest.
    BundlePackageConfig::Locations ManifestLocation() const;
    // From 1, the most urgent; 0, before all of them, for a package that is not in the list.
    int GetPriority(const BundlePackageConfig& package) const;
};
