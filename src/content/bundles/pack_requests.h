// Several bundles as one: those of a package, or all that one asset or several need.
#pragma once

#include "content/bundles/bundle_request.h"

using Bundles = std::vector<BundlePointer>;

// What gives packs their bundles: the AssetHandler.
class BundleSource
{
public:
    virtual ~BundleSource() = default;
    virtual bool isBundleDownloaded(const std::string& bundleName) const = 0;
    // The one that fetches this bundle: a new one, or the one that is on its way.
    virtual std::shared_ptr<BundleRequest> LoadBundleRequest(const std::string& bundleName) = 0;
    virtual void GetSize(const std::string& bundleName,
                         std::function<void(int64_t)> done) const = 0;            // see the delivery agents
    virtual BundlePointer LoadedBundleOf(const std::string& assetName) const = 0; // with all that it needs; or none

    std::weak_ptr<void> packUnderWay;
};

class BatchBundleRequest : public Request<Bundles>
{
public:
    virtual std::string PackDownloadStatus() const = 0; // "2/5": bundles that are here, of all
    virtual int64_t DownloadedBundleSize() const = 0;   // bytes
    // How much there is to download, in bytes; -1 where that can't be learned. `progress` hears how much of the answer is there,
    // 0..1.
    virtual void GetSize(std::function<void(float)> progress, std::function<void(int64_t)> contentLengthReceived) = 0;
};

// Bundles by their urgency: a lower number comes first, equal ones in the order in which they were added. One that is in there
// already keeps its place.
class BundlePriorityQueue
{
public:
    void Add(const std::string& bundleName, int priority);
    const std::vector<std::string>& Names() const { return names; }

private:
    std::vector<std::string> names;
    std::vector<int> priorities;
};

// Fetches its bundles one after the other. Of several packs that have something to download, one does so at a time.
class BundlePackRequest : public BatchBundleRequest
{
public:
    BundlePackRequest(BundleSource& source, std::optional<BundlePriorityQueue> bundlesWithPriority);

    float Progress() const override;
    bool IsEmpty() const { return !bundlePriorityQueue || bundlePriorityQueue->Names().empty(); }
    std::string PackDownloadStatus() const override;
    int64_t DownloadedBundleSize() const override;
    void GetSize(std::function<void(float)> progress, std::function<void(int64_t)> contentLengthReceived) override;
    void Stop() override;

private:
    std::string_view Name() const override { return "KRV.AssetBundleHandler.BundlePackRequest"; }
    void Begin() override;
    Routine DownloadBundlePack(std::shared_ptr<IRequest> self);
    Routine AddUpSizes(std::shared_ptr<IRequest> self, std::function<void(float)> progress,
                       std::function<void(int64_t)> done);
    bool MayBegin() const;

    BundleSource& source;
    const std::optional<BundlePriorityQueue> bundlePriorityQueue; // none: there is no manifest
    Bundles loadedBundles;
    std::shared_ptr<BundleRequest> current;
    int64_t downloadedBundleSize = 0;
    bool isStopped = false;
};

// All that the assets need. They come as one pack; the others tell what becomes of it.
class AssetPackRequest : public BatchBundleRequest
{
public:
    explicit AssetPackRequest(std::shared_ptr<BundlePackRequest> all) : bundlePackRequest(std::move(all)) {}

    float Progress() const override { return bundlePackRequest->Progress(); }
    std::string PackDownloadStatus() const override { return bundlePackRequest->PackDownloadStatus(); }
    int64_t DownloadedBundleSize() const override { return bundlePackRequest->DownloadedBundleSize(); }
    void GetSize(std::function<void(float)> progress, std::function<void(int64_t)> contentLengthReceived) override;
    void Stop() override { bundlePackRequest->Stop(); }

private:
    std::string_view Name() const override { return "KRV.AssetBundleHandler.AssetPackRequest"; }
    void Begin() override;

    const std::shared_ptr<BundlePackRequest> bundlePackRequest;
};

// One asset. Ends with the bundle that holds it; what that one needs is loaded too.
class AssetRequest : public Request<BundlePointer>
{
public:
    AssetRequest(BundleSource& source, std::string assetName, std::string bundleName,
                 std::shared_ptr<BundlePackRequest> all);

    float Progress() const override { return bundlePackRequest->Progress(); }
    std::string AssetDownloadStatus() const { return bundlePackRequest->PackDownloadStatus(); }
    void Stop() override { bundlePackRequest->Stop(); }

private:
    std::string_view Name() const override { return "KRV.AssetBundleHandler.AssetRequest"; }
    void Begin() override;

    BundleSource& source;
    const std::string assetName, bundleName;
    const std::shared_ptr<BundlePackRequest> bundlePackRequest;
};
