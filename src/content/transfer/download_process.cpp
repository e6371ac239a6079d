#include "content/transfer/download_process.h"

#include "content/cache/cache_manager.h"
#include "engine/storage/files.h"

namespace
{
// The packaged file that a name from outside means; empty for one that would lead out of the game's own.
std::string PackagedPath(const DownloadConfig& config, const std::string& name)
{
    return files::Inside(config.GetDownloadURL(true), name).value_or("").string();
}

std::shared_ptr<DownloadRequest> NewTransfer(const std::string& uri, const CacheInfo& info,
                                             const DownloadConfig& config)
{
    if (config.requestProvider == RequestProviderType::WEBREQUEST)
        return std::make_shared<WebRequestDownload>(uri, info.GetPath(), config);
    return std::make_shared<StubHttpDownload>(uri, info.GetPath(), config);
}
}

DownloadProcess::DownloadProcess(std::string relativeFilePath, const DownloadConfig& config, bool loadFromClient)
    : RelativeFilePath(std::move(relativeFilePath)),
      packagedPath(loadFromClient ? PackagedPath(config, RelativeFilePath) : "")
{
    isLogOn = config.isLogOn;
    if (loadFromClient) return;
    const std::string uri = config.GetDownloadURL(false) + "/" + RelativeFilePath;
    cacheInfo = CacheManager::Store(uri, RelativeFilePath);
    if (cacheInfo) request = NewTransfer(uri, *cacheInfo, config);
}

bool DownloadProcess::FileDownloaded() const { return cacheInfo ? cacheInfo->FileDownloaded() : !packagedPath.empty(); }

std::string DownloadProcess::DownloadedDataPath() const
{
    if (!FileDownloaded()) return "";
    return cacheInfo ? cacheInfo->GetPath().string() : packagedPath;
}

void DownloadProcess::GetDownloadLength(std::function<void(int64_t)> done)
{
    if (!request || cacheInfo->DownloadLength > 0) return done(cacheInfo ? cacheInfo->DownloadLength : 0);
    request->GetDownloadLength([info = cacheInfo, done = std::move(done)](int64_t length) {
        info->DownloadLength = length;
        done(length);
    });
}

void DownloadProcess::Begin()
{
    Log("Starting request " + RelativeFilePath);
    if (FileDownloaded()) return Complete(DownloadedDataPath());
    if (!request) return Fail("Error"); // its name is refused
    OnFailed.Add(nullptr, [info = cacheInfo](const std::string&) { CacheManager::DeleteCacheFile(info->Uri, true); });
    if (!net::IsOnline()) return Fail("NetworkError");
    Start();
    Resume();
}

void DownloadProcess::Stop()
{
    isStopped = true;
    if (request) request->Stop();
}

void DownloadProcess::Resume()
{
    GetDownloadLength([this, self = Self()](int64_t length) {
        constexpr uint64_t MB = 1 << 20;
        const uint64_t size = (static_cast<uint64_t>(length) + MB - 1) / MB;
        const uint64_t free = files::FreeSpace(CacheManager::CacheFolder()) / MB;
        Log(fmt::format("File Size for {}: {} MB", RelativeFilePath, size));
        if (isStopped) return Fail("Aborted", ABORTED);
        free < size ? Fail("LowMemory") : Transfer();
    });
}

void DownloadProcess::Transfer()
{
    SendPart(*request, [this](const std::string&) {
        cacheInfo->fileDownloaded = true;
        cacheInfo->ProcessedBytes = cacheInfo->DownloadLength;
        CacheManager::Store(cacheInfo); // another process may have taken it out
        CacheManager::SaveCacheInfo();
        Complete(DownloadedDataPath());
    });
}

float ResumableDownloadProcess::GetSavedProgress() const
{
    const bool isKnown = cacheInfo && cacheInfo->ProcessedBytes > 0 && cacheInfo->DownloadLength > 0;
    return isKnown ? static_cast<float>(cacheInfo->ProcessedBytes) / static_cast<float>(cacheInfo->DownloadLength) : -1;
}
