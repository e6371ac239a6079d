#include "content/transfer/download_process.h"

#include "content/cache/cache_manager.h"
#include "content/transfer/sha256.h"
#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "engine/storage/files.h"

namespace
{
// The packaged file that a name from outside means; empty for one that would lead out of the game's own.
std::string PackagedPath(const DownloadConfig& config, const std::string& name)
{
    return files::Inside(config.GetDownloadURL(true), name).value_or("").string();
}

// Beside the file that it will replace.
std::filesystem::path FreshFile(const CacheInfo& info) { return info.GetPath().string() + ".new"; }

std::shared_ptr<DownloadRequest> NewTransfer(const CacheInfo& info, const DownloadConfig& config)
{
    if (config.requestProvider == RequestProviderType::WEBREQUEST)
        return std::make_shared<WebRequestDownload>(info.Uri, FreshFile(info), config);
    return std::make_shared<StubHttpDownload>(info.Uri, FreshFile(info), config);
}
}

bool PutInPlace(const std::filesystem::path& fresh, const std::filesystem::path& file, const std::string& sha256)
{
    std::error_code error;
    const bool isRight = sha256.empty() || Sha256(files::Read(fresh).value_or("")) == sha256;
    if (isRight && !files::Replace(fresh, file)) return true;
    std::filesystem::remove(fresh, error);
    return false;
}

DownloadProcess::DownloadProcess(std::string relativeFilePath, const DownloadConfig& config, bool loadFromClient,
                                 ExpectedFile expected)
    : RelativeFilePath(std::move(relativeFilePath)),
      packagedPath(loadFromClient ? PackagedPath(config, RelativeFilePath) : ""),
      expected(std::move(expected))
{
    isLogOn = config.isLogOn;
    if (loadFromClient || !files::Inside(CacheManager::CacheFolder(), RelativeFilePath)) return;
    cacheInfo = this->expected.isRenewed ? nullptr : CacheManager::GetCacheInfo(RelativeFilePath);
    if (FileDownloaded()) return;
    const std::string uri = config.GetDownloadURL(false) + "/" + RelativeFilePath;
    cacheInfo = std::make_shared<CacheInfo>(CacheInfo{uri, RelativeFilePath, 0, this->expected.size});
    request = NewTransfer(*cacheInfo, config);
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
    if (!net::IsOnline()) return Fail("NetworkError");
    Start();
    Resume();
}

void DownloadProcess::Advance(const std::string&, float value)
{
    IRequest::Advance(cacheInfo->GetPath().string(), value);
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
    if (cacheInfo->DownloadLength > 0) request->largest = cacheInfo->DownloadLength;
    SendPart(*request, [this](const std::string&) {
        const auto put = [fresh = FreshFile(*cacheInfo), file = cacheInfo->GetPath(), sha256 = expected.sha256] {
            return PutInPlace(fresh, file, sha256);
        };
        RunInBackground(put, [this, self = Self()](bool isRight) {
            if (isRight) return TakeIn();
            log::Error("{} is not the file that it should be", cacheInfo->Uri);
            Fail("Error");
        });
    });
}

void DownloadProcess::TakeIn()
{
    cacheInfo->fileDownloaded = true;
    cacheInfo->ProcessedBytes = cacheInfo->DownloadLength;
    CacheManager::Store(cacheInfo);
    CacheManager::SaveCacheInfo();
    Complete(DownloadedDataPath());
}

float ResumableDownloadProcess::GetSavedProgress() const
{
    const bool isKnown = cacheInfo && cacheInfo->ProcessedBytes > 0 && cacheInfo->DownloadLength > 0;
    return isKnown ? static_cast<float>(cacheInfo->ProcessedBytes) / static_cast<float>(cacheInfo->DownloadLength) : -1;
}
