// One bundle on its way, from wherever its delivery agent has it.
#pragma once

#include "content/bundles/asset_bundle.h"
#include "content/transfer/download_process.h"
#include "platform/asset_packs.h"

class BundleRequest : public Request<BundlePointer>
{
public:
    BundleRequest(std::string bundleName, bool loadFromClient, bool isBundleCaching)
        : bundleName(std::move(bundleName)), loadFromClient(loadFromClient), isBundleCaching(isBundleCaching)
    {
    }

    const std::string bundleName;
    // To be told before it is sent: what the file must be, and the bundle that is loaded already. That one is the answer where it
    // is current, and else serves until the next start.
    void SetKnown(const ExpectedFile& file, const BundlePointer& loaded, bool isCurrent);
    virtual int64_t BundleSize() const { return 0; } // bytes; below 1 while it is not known

protected:
    void Begin() final;
    virtual void SetupBundleDownloadProcess() = 0;

    void Advance(const std::string& file, float value) override;
    // Once the file is here. The request ends with its bundle, or without one where only the file was wanted.
    void LoadBundleFromFile(const std::string& path);
    virtual void OnDamaged() { Fail("Error"); } // or not there

    const bool loadFromClient, isBundleCaching;
    ExpectedFile expected;
    BundlePointer old;

private:
    bool isOldCurrent = false;
};

// By the downloader.
class ContentDeliveryBundleRequest : public BundleRequest
{
public:
    using BundleRequest::BundleRequest;
    int64_t BundleSize() const override;
    void Stop() override;

private:
    std::string_view Name() const override { return "KRV.AssetBundleHandler.ContentDeliveryBundleRequest"; }
    void SetupBundleDownloadProcess() override;
    void OnDamaged() override;

    std::shared_ptr<DownloadProcess> bundleDownloadProcess;
};

// From a folder of this device.
class LocalBundleRequest : public BundleRequest
{
public:
    LocalBundleRequest(std::string bundleName, std::filesystem::path localPath, bool loadFromClient,
                       bool isBundleCaching)
        : BundleRequest(std::move(bundleName), loadFromClient, isBundleCaching), localPath(std::move(localPath))
    {
    }

private:
    std::string_view Name() const override { return "KRV.AssetBundleHandler.LocalBundleRequest"; }
    void SetupBundleDownloadProcess() override;
    void OnDamaged() override;

    const std::filesystem::path localPath;
};

// From the store, in a pack of the same name.
class PlayAssetDeliveryBundleRequest : public BundleRequest
{
public:
    using BundleRequest::BundleRequest;
    void Stop() override;

private:
    std::string_view Name() const override { return "KRV.AssetBundleHandler.PlayAssetDeliveryBundleRequest"; }
    void SetupBundleDownloadProcess() override;
    Routine Retrieve(std::shared_ptr<IRequest> self);
    Routine CellularDataDownloadPermission();

    std::shared_ptr<platform::PackRetrieval> playAssetBundleRequest;
};
