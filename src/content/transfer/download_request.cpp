#include "content/transfer/download_request.h"

#include "engine/core/enum_names.h"
#include "engine/core/time.h"
#include "engine/storage/files.h"

using enum DownloadErrorResult;

bool IsDiskFull()
{
    constexpr uint64_t AlmostNothing = 1 << 20; // bytes
    return files::FreeSpace(files::DataFolder()) < AlmostNothing;
}

DownloadRequest::DownloadRequest(std::string uri, std::filesystem::path cacheFilePath, const DownloadConfig& config)
    : uri(std::move(uri)),
      CacheFilePath(std::move(cacheFilePath)),
      MaxRetries(config.retryCount),
      RequestTimeout(config.requestTimeout),
      progressCheckInterval(config.progressCheckInterval)
{
    isLogOn = config.isLogOn;
}

void DownloadRequest::Begin()
{
    Status = PROCESSING;
    received = 0;
    timeWhenProgressUpdated = time::RealNow();
    OnStarted();
}

bool DownloadRequest::IsStuck() const
{
    return time::RealNow() - timeWhenProgressUpdated > static_cast<float>(progressCheckInterval);
}

void DownloadRequest::OnProgressCallback(int64_t bytes, float value)
{
    if (bytes > received) timeWhenProgressUpdated = time::RealNow();
    received = bytes;
    Advance(CacheFilePath.string(), value);
}

bool DownloadRequest::OnErrorCallback(DownloadErrorResult result)
{
    const bool isTooSlow = result == TimeOut || result == ProgressStuck;
    if (isTooSlow && retryCount < MaxRetries)
    {
        ++retryCount;
        LogError(fmt::format("{}: Retrying {}", EnumName(TIMED_OUT), CacheFilePath.string()));
        return true;
    }
    Fail(std::string(EnumName(result)), isTooSlow ? TIMED_OUT : result == Aborted ? ABORTED : ERROR);
    return false;
}

// ---- By the engine's own transfers

void WebRequestDownload::Begin() { Detach(Transfer(Self())); }

void WebRequestDownload::Stop()
{
    isStopped = true;
    transfer.Abort();
}

void WebRequestDownload::GetDownloadLength(std::function<void(int64_t)> done)
{
    if (!net::IsSafe(uri)) return done(0);
    transfer = net::Head(
        uri, static_cast<float>(progressCheckInterval),
        [done = std::move(done), self = Self()](const net::Response& answer) { done(answer ? answer.length : 0); });
}

// Its argument keeps the request until the end.
Routine WebRequestDownload::Transfer(std::shared_ptr<IRequest>)
{
    if (!net::IsSafe(uri))
    {
        LogError(uri + " is not a safe address");
        OnErrorCallback(Error);
        co_return;
    }
    do {
        DownloadRequest::Begin();
        transfer = net::Download(uri, CacheFilePath, static_cast<float>(RequestTimeout));
        while (!transfer.IsDone())
        {
            co_await RealSeconds(0.1f);
            if (transfer.IsDone()) break;
            OnProgressCallback(transfer.Received(), transfer.Progress());
            if (IsStuck() || isStopped || IsTooLarge()) transfer.Abort();
        }
        if (transfer.Answer() && !IsTooLarge())
        {
            received = transfer.Received();
            Complete("Success");
            co_return;
        }
        std::error_code error;
        if (transfer.Answer()) std::filesystem::remove(CacheFilePath, error); // it came whole, and too large
        LogError(fmt::format("{}: {}", transfer.Answer().status, transfer.Answer().error));
    } while (OnErrorCallback(Result()));
}

DownloadErrorResult WebRequestDownload::Result() const
{
    if (isStopped) return Aborted;
    if (IsTooLarge()) return Error;
    switch (transfer.Answer().outcome)
    {
    case net::Outcome::TimedOut: return TimeOut;
    case net::Outcome::Aborted: return ProgressStuck;
    case net::Outcome::NoConnection: return NetworkError;
    case net::Outcome::BadStatus: return NoConnectionToServer;
    default: return IsDiskFull() ? LowMemory : Error;
    }
}
