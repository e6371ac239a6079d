/*
 * Puts three sources of bundles behind one interface: the downloader, a folder of the device and
 * the store. An agent tells whether a bundle is here and how big it is, and makes the matching
 * request, which does the fetching once it is sent. The agent for the server holds just its
 * addresses; the files are in the care of the shared DownloadManager, which Initialise has to set
 * up before bundles are asked for.
 */
#include "content/bundles/delivery_agent.h"

#include "content/transfer/download_manager.h"
#include "engine/core/log.h"
#include "engine/storage/files.h"

// ---- A server

ContentDeliveryAgent::ContentDeliveryAgent(std::string baseUrl, std::string relativeDownloadPath,
                                           std::string clientPath)
    : baseUrl(std::move(baseUrl)),
      relativeDownloadPath(std::move(relativeDownloadPath)),
      clientPath(std::move(clientPath))
{
}

bool ContentDeliveryAgent::Initialise()
{
    DownloadManager& downloads = DownloadManager::Instance();
    // Where this fails, none of the addresses are set and the agent reports that it isn't ready.
    if (!downloads.Initialize()) return false;
    // An empty address leaves the downloader with the one it has.
    if (!baseUrl.empty()) downloads.SetRemoteBaseUrl(baseUrl);
    downloads.SetClientPath(clientPath);
    downloads.SetRelativeDownloadPath(relativeDownloadPath);
    return true;
}

bool ContentDeliveryAgent::IsDownloaded(const std::string& bundleName) const
{
    return DownloadManager::Instance().IsFileDownloaded(bundleName);
}

// Older content doesn't say what a bundle must be: then another address means another bundle.
bool ContentDeliveryAgent::IsCurrent(const std::string& bundleName, const ExpectedFile& expected,
                                     const BundlePointer& loaded) const
{
    // Checksums decide only where there are two to compare: with "ab" expected, a loaded "ab" is
    // current and a loaded "cd" is not. With no bundle loaded, the address decides even if a
    // checksum is expected.
    return expected.sha256.empty() || !loaded ? DownloadManager::Instance().IsFileFromHere(bundleName)
                                              : loaded->sha256 == expected.sha256;
}

void ContentDeliveryAgent::GetSize(const std::string& bundleName, std::function<void(int64_t)> done)
{
    DownloadManager::Instance().GetContentSize(bundleName, std::move(done));
}

std::shared_ptr<BundleRequest> ContentDeliveryAgent::GetBundleRequest(const std::string& bundleName,
                                                                      bool loadFromClient, bool isBundleCaching)
{
    return std::make_shared<ContentDeliveryBundleRequest>(bundleName, loadFromClient, isBundleCaching);
}

void ContentDeliveryAgent::Delete(const std::string& bundleName) { DownloadManager::Instance().DeleteFile(bundleName); }

void ContentDeliveryAgent::ClearCache() { DownloadManager::Instance().ClearAllCache(); }

// ---- A folder

bool LocalDeliveryAgent::IsDownloaded(const std::string& bundleName) const
{
    std::error_code error;
    // Where files::Inside gives nothing, the path is empty, which is no regular file, so the
    // answer is false. The error code keeps a missing file from throwing.
    return std::filesystem::is_regular_file(files::Inside(localPath, bundleName).value_or(""), error);
}

void LocalDeliveryAgent::GetSize(const std::string& bundleName, std::function<void(int64_t)> done)
{
    std::error_code error;
    const auto size = std::filesystem::file_size(files::Inside(localPath, bundleName).value_or(""), error);
    // On an error, file_size returns the largest value of its type, so the error is looked at
    // first. The callback runs before GetSize returns: what it writes to must exist by then.
    done(error ? 0 : static_cast<int64_t>(size));
}

std::shared_ptr<BundleRequest> LocalDeliveryAgent::GetBundleRequest(const std::string& bundleName, bool loadFromClient,
                                                                    bool isBundleCaching)
{
    // Gets the same folder that IsDownloaded and GetSize look in.
    return std::make_shared<LocalBundleRequest>(bundleName, localPath, loadFromClient, isBundleCaching);
}

// ---- The store

bool PlayAssetDeliveryAgent::IsDownloaded(const std::string& bundleName) const
{
    return platform::AssetPacks().IsDownloaded(bundleName);
}

void PlayAssetDeliveryAgent::GetSize(const std::string& bundleName, std::function<void(int64_t)> done)
{
    // A size the store doesn't know becomes 0, which callers take for unknown. The callback holds
    // its own copy of done, so the answer may come after this returns.
    platform::AssetPacks().GetSize(
        bundleName, [done](std::optional<uint64_t> size) { done(static_cast<int64_t>(size.value_or(0))); });
}

std::shared_ptr<BundleRequest> PlayAssetDeliveryAgent::GetBundleRequest(const std::string& bundleName,
                                                                        bool loadFromClient, bool)
{
    // The caller's wish about caching is dropped: with true, the request goes on to unpack the
    // bundle instead of ending at the file.
    return std::make_shared<PlayAssetDeliveryBundleRequest>(bundleName, loadFromClient, true);
}

void PlayAssetDeliveryAgent::ClearCache()
{
    // Each pack is removed and logged by itself, so one that fails doesn't keep the others. The
    // name is copied into the callback, which may run after the loop.
    for (const std::string& pack : onDemandAssetPackNames)
        platform::AssetPacks().Remove(pack, [pack](bool removed) {
            if (removed)
                log::Info("Removed {} Successfully", pack);
            else
                log::Error("Error removing {}", pack);
        });
}
