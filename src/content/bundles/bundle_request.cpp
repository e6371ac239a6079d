/*
 * Brings one bundle from its source to an open bundle in memory. Begin settles what needs no
 * transfer, then the source's own SetupBundleDownloadProcess gets hold of the file, and
 * LoadBundleFromFile unpacks it in the background. SetKnown has to come before the request is
 * sent, because Begin and the download read what it stores. A file that can't be unpacked ends in
 * OnDamaged, unless the disk is full.
 */
#include "content/bundles/bundle_request.h"

#include "content/transfer/download_manager.h"
#include "engine/core/workers.h"
#include "engine/storage/files.h"

void BundleRequest::SetKnown(const ExpectedFile& file, const BundlePointer& loaded, bool isCurrent)
{
    expected = file;
    // Derived from the loaded bundle, whatever the caller's file says.
    expected.isRenewed = loaded != nullptr;
    old = loaded;
    isOldCurrent = isCurrent;
}

void BundleRequest::Begin()
{
    if (bundleName.empty()) return Fail(bundleName + " not present");
    // An outdated bundle goes on to the download, so that its newer file is fetched.
    if (old && isOldCurrent) return Complete(old);
    SetupBundleDownloadProcess();
}

void BundleRequest::Advance(const std::string&, float value) { IRequest::Advance(bundleName, value); }

void BundleRequest::LoadBundleFromFile(const std::string& path)
{
    if (!isBundleCaching)
    {
        Log("Not caching bundle " + bundleName);
        return Complete(nullptr);
    }
    struct Unpacked
    {
        BundlePointer bundle;
        std::string error;
    };
    // Works on copies of the path and name and touches no member of the request. Exceptions become
    // text, since the result is all that reaches the callback.
    const auto unpack = [path, name = bundleName]() -> Unpacked {
        try
        {
            return {AssetBundle::Unpack(path, name), ""};
        }
        catch (const std::exception& error)
        {
            return {nullptr, error.what()};
        }
    };
    // Holding self keeps the request alive until the unpacking is done.
    RunInBackground(unpack, [this, self = Self()](const Unpacked& unpacked) {
        if (!unpacked.bundle)
        {
            LogError(unpacked.error);
            // A full disk is no proof of a bad file, so this skips OnDamaged, which could delete a
            // good download.
            return IsDiskFull() ? Fail("LowMemory") : OnDamaged();
        }
        unpacked.bundle->Open();
        Complete(unpacked.bundle);
    });
}

// ---- From a server

int64_t ContentDeliveryBundleRequest::BundleSize() const
{
    return bundleDownloadProcess ? bundleDownloadProcess->DownloadLength() : 0;
}

void ContentDeliveryBundleRequest::SetupBundleDownloadProcess()
{
    bundleDownloadProcess = DownloadManager::Instance().Download(bundleName, loadFromClient, expected);
    if (!bundleDownloadProcess) return Fail("Error");
    SendPart(*bundleDownloadProcess, [this](const std::string& path) {
        if (!old) return LoadBundleFromFile(path);
        // The old bundle stays in use but takes the new checksum. ContentDeliveryAgent::IsCurrent
        // compares just that, and would otherwise have the same file fetched again.
        old->sha256 = expected.sha256;
        Complete(old);
    });
}

// So that it is fetched again.
void ContentDeliveryBundleRequest::OnDamaged()
{
    // A file that came from the client is left alone.
    if (!loadFromClient) DownloadManager::Instance().DeleteFile(bundleName);
    BundleRequest::OnDamaged();
}

void ContentDeliveryBundleRequest::Stop()
{
    if (bundleDownloadProcess) bundleDownloadProcess->Stop();
}

// ---- From a folder

void LocalBundleRequest::SetupBundleDownloadProcess()
{
    Start();
    LoadBundleFromFile(files::Inside(localPath, bundleName).value_or("").string());
}

void LocalBundleRequest::OnDamaged() { Fail("File not found on local: " + bundleName); }

// ---- From the store

void PlayAssetDeliveryBundleRequest::SetupBundleDownloadProcess() { Detach(Retrieve(Self())); }

void PlayAssetDeliveryBundleRequest::Stop()
{
    // Only sets a flag: the loop in Retrieve sees it on a later pass and ends the request as
    // aborted.
    if (playAssetBundleRequest) playAssetBundleRequest->cancelled = true;
}

// The unnamed parameter lives in the coroutine's frame and so keeps the request alive while this
// waits.
Routine PlayAssetDeliveryBundleRequest::Retrieve(std::shared_ptr<IRequest>)
{
    using enum platform::PackRetrieval::Status;
    playAssetBundleRequest = platform::AssetPacks().Retrieve(bundleName);
    const platform::PackRetrieval& retrieval = *playAssetBundleRequest;
    Start();
    while (retrieval.status != Available && retrieval.status != Loaded && retrieval.status != Failed)
    {
        if (retrieval.cancelled) break;
        if (retrieval.status == WaitingForWifi) co_await CellularDataDownloadPermission();
        if (retrieval.status == Retrieving || retrieval.status == Loading) Advance(bundleName, retrieval.progress);
        co_await NextFrame();
    }
    // Asked before the status, so a retrieval that finishes just as it is cancelled still counts
    // as aborted.
    if (retrieval.cancelled)
        Fail("Aborted", ABORTED);
    else if (retrieval.status == Failed)
        Fail(retrieval.error);
    else
        LoadBundleFromFile((retrieval.folder / bundleName).string());
}

// The store's own question comes again until the player agrees, or has Wi-Fi.
Routine PlayAssetDeliveryBundleRequest::CellularDataDownloadPermission()
{
    // Shared with the callback, so the answer has a place to go whenever it comes.
    const auto answer = std::make_shared<std::optional<bool>>();
    platform::AssetPacks().AskForMobileData([answer](bool accepted) { *answer = accepted; });
    co_await Until([&] { return answer->has_value(); });
    // After a refusal this waits a second, then Retrieve looks at the status again and asks anew
    // if it still waits for Wi-Fi.
    if (!**answer) co_await RealSeconds(1);
}
