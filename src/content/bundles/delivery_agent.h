// Where bundles come from.
#pragma once

#include "content/bundles/bundle_request.h"

class IAssetDeliveryAgent
{
public:
    virtual ~IAssetDeliveryAgent() = default;

    virtual bool Initialise() { return true; } // whether it is ready
    virtual bool IsDownloaded(const std::string& bundleName) const = 0;
    // False: there is a newer one of this bundle than the one that is here. `loaded` may be none.
    virtual bool IsCurrent(const std::string&, const ExpectedFile&, const BundlePointer& /*loaded*/) const
    {
        return true;
    }
    // In bytes; below 1 where it can't be learned.
    virtual void GetSize(const std::string& bundleName, std::function<void(int64_t)> done) = 0;
    virtual std::shared_ptr<BundleRequest> GetBundleRequest(const std::string& bundleName, bool loadFromClient,
                                                            bool isBundleCaching) = 0;
    virtual void Delete(const std::string&) {} // the file of this bundle
    virtual void ClearCache() {}
};

// From a server, or from the game's own folder, by the downloader and its cache.
class ContentDeliveryAgent : public IAssetDeliveryAgent
{
public:
    ContentDeliveryAgent(std::string baseUrl, std::string relativeDownloadPath, std::string clientPath);

    bool Initialise() override;
    bool IsDownloaded(const std::string& bundleName) const override;
    bool IsCurrent(const std::string& bundleName, const ExpectedFile& expected,
                   const BundlePointer& loaded) const override;
    void GetSize(const std::string& bundleName, std::function<void(int64_t)> done) override;
    std::shared_ptr<BundleRequest> GetBundleRequest(const std::string& bundleName, bool loadFromClient,
                                                    bool isBundleCaching) override;
    void Delete(const std::string& bundleName) override;
    void ClearCache() override;

private:
    const std::string baseUrl, relativeDownloadPath, clientPath;
};

class LocalDeliveryAgent : public IAssetDeliveryAgent
{
public:
    explicit LocalDeliveryAgent(std::filesystem::path localPath) : localPath(std::move(localPath)) {}

    bool IsDownloaded(const std::string& bundleName) const override;
    void GetSize(const std::string& bundleName, std::function<void(int64_t)> done) override;
    std::shared_ptr<BundleRequest> GetBundleRequest(const std::string& bundleName, bool loadFromClient,
                                                    bool isBundleCaching) override;

private:
    const std::filesystem::path localPath;
};

// From the store: each bundle is a pack of its own.
class PlayAssetDeliveryAgent : public IAssetDeliveryAgent
{
public:
    explicit PlayAssetDeliveryAgent(std::vector<std::string> onDemandAssetPackNames)
        : onDemandAssetPackNames(std::move(onDemandAssetPackNames))
    {
    }

    bool IsDownloaded(const std::string& bundleName) const override;
    void GetSize(const std::string& bundleName, std::function<void(int64_t)> done) override;
    std::shared_ptr<BundleRequest> GetBundleRequest(const std::string& bundleName, bool loadFromClient,
                                                    bool isBundleCaching) override;
    void ClearCache() override;

private:
    const std::vector<std::string> onDemandAssetPackNames; // the others came with the game
};
