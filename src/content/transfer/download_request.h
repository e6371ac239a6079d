// The way of one remote file into the cache: its attempts, and the one outcome that they have in the end.
#pragma once

#include "content/request.h"
#include "content/transfer/download_config.h"
#include "engine/net/http.h"

#include <filesystem>

// Their names are the reasons that OnFailed gives.
enum class DownloadErrorResult {
    TimeOut,
    Error,
    NoConnectionToServer,
    Aborted,
    NetworkError,
    ProgressStuck,
    LowMemory
};

// Whether that is why something could not be written.
bool IsDiskFull();

class DownloadRequest : public Request<std::string>
{
public:
    DownloadRequest(std::string uri, std::filesystem::path cacheFilePath, const DownloadConfig& config);

    int64_t largest = net::LargestFile; // bytes: a server that sends more is lying

    // How large the file is, in bytes; 0 where that can't be learned.
    virtual void GetDownloadLength(std::function<void(int64_t)> done) { done(0); }

protected:
    const std::string uri;
    const std::filesystem::path CacheFilePath;
    const int MaxRetries, RequestTimeout, progressCheckInterval; // seconds
    int retryCount = 0;
    int64_t received = 0; // bytes of this attempt
    double timeWhenProgressUpdated = 0;

    void Begin() override;
    bool IsStuck() const;
    void OnProgressCallback(int64_t bytes, float value);
    // Whether another attempt is to follow; else it has failed.
    bool OnErrorCallback(DownloadErrorResult result);
};

class WebRequestDownload : public DownloadRequest
{
public:
    using DownloadRequest::DownloadRequest;

    void Stop() override;
    void GetDownloadLength(std::function<void(int64_t)> done) override;

private:
    std::string_view Name() const override { return "KRV.Downloader.Request.Providers.WebRequestDownload"; }
    void Begin() override;
    Routine Transfer(std::shared_ptr<IRequest> self);
    DownloadErrorResult Result() const;
    bool IsTooLarge() const { return transfer.Received() > largest; }

    net::Request transfer;
    bool isStopped = false;
};

// Starts, and moves nothing.
class StubHttpDownload : public DownloadRequest
{
public:
    using DownloadRequest::DownloadRequest;
    void Stop() override { Fail("Aborted", ABORTED); }

private:
    std::string_view Name() const override { return "KRV.Downloader.Request.Providers.StubHttpDownload"; }
};
