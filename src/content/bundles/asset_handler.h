// All that is downloaded in bundles: which bundle holds what, whether it is here, and how to get it.
//
//     AssetHandler& handler = AssetHandler::Instance();
//     handler.OnInitialized.Add(this, &Garage::Open);
//     handler.Initialize("https://example.com/content");
//     ...
//     auto car = handler.LoadAssetRequest("ts_suv_002");
//     car->OnCompleted.Add(this, [](const BundlePointer& bundle) { Instantiate(*bundle->LoadAsset<Object>("ts_suv_002")); });
//     car->Send();
#pragma once

#include "content/bundles/bundle_config.h"
#include "content/bundles/bundle_manifest.h"
#include "content/bundles/delivery_agent.h"
#include "content/bundles/pack_requests.h"
#include "content/transfer/download_process.h"
#include "engine/core/runtime.h"

// A bundle that is loaded, and how many need it.
struct BundleContainer
{
    BundlePointer assetBundle;
    int references = 1;
    std::vector<std::string> dependencies; // also those of its dependencies
};

class AssetHandler : public System, public BundleSource
{
public:
    ~AssetHandler() override;
    static AssetHandler& Instance();

    // ---- Start. One of the two events answers in a later frame; after a failure it may be started again.

    Event<> OnInitialized, OnInitializationFailed;
    void Initialize(const std::string& url);
    bool IsInitialised() const { return isInitialised; }
    void ClearCache(); // deletes all that was downloaded; what is loaded stays until the game ends

    IAssetDeliveryAgent* DeliveryAgent() const { return deliveryAgent.get(); }
    const AssetHandlerConfig* Config() const { return config; }

    // ---- Which bundle holds what, and where it is

    std::vector<std::string> AssetNames(const std::string& packageName) const;
    std::string GetBundleName(const std::string& assetName) const; // empty for what is in none
    bool IsInAssetBundle(const std::string& assetName) const { return !GetBundleName(assetName).empty(); }
    BundlePackageConfig::Locations GetBundleLocation(const std::string& bundleName) const;
    bool isBundleDownloaded(const std::string& bundleName) const override;
    bool IsCurrent(const std::string& bundleName) const; // false: a newer one can be had
    ExpectedFile Expected(const std::string& bundleName) const;
    // The assets' bundles and all that these need; empty before the start.
    std::vector<std::string> GetBundleNamesRequired(const std::vector<std::string>& assetNames) const;
    bool IsAssetDownloaded(const std::string& assetName) const;
    bool IsAssetPackDownloaded(const std::vector<std::string>& assetNames) const;

    // ---- Getting it. The caller adds its callbacks and sends the request.

    std::shared_ptr<AssetRequest> LoadAssetRequest(const std::string& assetName);
    std::shared_ptr<AssetPackRequest> LoadAssetPackRequest(const std::vector<std::string>& assetNames);
    // What a package has that is not downloaded yet.
    std::shared_ptr<BundlePackRequest> LoadBundlePackRequest(const std::string& packageName);
    std::shared_ptr<BundlePackRequest> LoadBundlePackRequest(const std::vector<std::string>& bundleNames,
                                                             bool loadDownloadedBundles);
    void StopDownload(); // all of it

    // ---- Bundles that are loaded

    Event<> OnBundleLoaded;                                          // assets that were missing may be here now
    BundlePointer LoadedBundle(const std::string& bundleName) const; // or none
    BundlePointer LoadedBundleOf(const std::string& assetName) const override;
    void BundleDownloaded(const std::string& bundleName, const BundlePointer& bundle);
    // Unless others need it still, or by force. What was taken from it stays.
    void UnloadBundle(const std::string& bundleName, bool force, bool unloadDependencies);
    void UnloadAllBundles(const std::string& packageName);
    // Deletes the asset's bundle and all that it needs: they came whole, and yet the asset can't be used. The next request fetches
    // them anew.
    void Discard(const std::string& assetName);

    // ---- For the requests

    std::shared_ptr<BundleRequest> LoadBundleRequest(const std::string& bundleName) override;
    void GetSize(const std::string& bundleName, std::function<void(int64_t)> done) const override;

private:
    std::unique_ptr<IAssetDeliveryAgent> MakeAgent(const std::string& url) const;
    void LoadManifest();
    void EndStart();
    const BundlePackageConfig* Package(const std::string& packageName) const;
    const std::vector<std::string>& Dependencies(const std::string& bundleName) const;
    int GetBundlePriority(const std::string& bundleName) const;
    std::optional<BundlePriorityQueue> GetBundlePriorityQueue(const std::vector<std::string>& bundleNames,
                                                              bool loadDownloadedBundles) const;

    std::unique_ptr<IAssetDeliveryAgent> deliveryAgent;
    Ref<AssetHandlerConfig> config;
    std::vector<Ref<BundlePackageConfig>> bundlePackages;
    std::optional<BundleManifest> assetBundleManifest;
    std::map<std::string, BundleContainer> cachedAssetBundles;
    std::map<std::string, std::shared_ptr<BundleRequest>> activeBundleRequests;
    bool isInitialised = false, isInitialising = false;
};
