// One file of those that can be downloaded: whether it is here already, whether there is room for it, and its way here.
#pragma once

#include "content/cache/cache_info.h"
#include "content/transfer/download_request.h"

// What is known of a file before it comes, so that no server can send another one.
struct ExpectedFile
{
    int64_t size = 0;       // bytes; 0: not known
    std::string sha256;     // empty: not known
    bool isRenewed = false; // fetched although there is one: the old one stays until the new one is whole
};

// What has come, in place of an older file. False, and gone, where it is another one than was expected. Reads all of it: for another
// thread.
bool PutInPlace(const std::filesystem::path& fresh, const std::filesystem::path& file, const std::string& sha256);

// Its result is where the file lies.
class DownloadProcess : public Request<std::string>
{
public:
    DownloadProcess(std::string relativeFilePath, const DownloadConfig& config, bool loadFromClient,
                    ExpectedFile expected = {});

    const std::string RelativeFilePath;

    bool FileDownloaded() const;
    std::string DownloadedDataPath() const; // empty for a file that isn't here
    int64_t DownloadLength() const { return cacheInfo ? cacheInfo->DownloadLength : 0; } // below 1: not known
    // The same, once the server was asked.
    void GetDownloadLength(std::function<void(int64_t)> done);

    void Stop() override;

protected:
    std::string_view Name() const override { return "KRV.Downloader.DownloadProcess"; }
    void Begin() override;
    void Advance(const std::string& file, float value) override;
    virtual void Resume(); // once it is clear that the file must come

    std::shared_ptr<CacheInfo> cacheInfo; // none for a packaged file, and for a name that is refused
    std::shared_ptr<DownloadRequest> request;

    void Transfer();

private:
    void TakeIn();

    const std::string packagedPath; // empty for a file that is downloaded
    const ExpectedFile expected;
    bool isStopped = false;
};

// Needs a provider that can go on in the middle of a file, and there is none: it fetches the whole file, whatever room there is.
class ResumableDownloadProcess : public DownloadProcess
{
public:
    using DownloadProcess::DownloadProcess;
    float GetSavedProgress() const; // -1 for none

private:
    std::string_view Name() const override { return "KRV.Downloader.ResumableDownloadProcess"; }
    void Resume() override { Transfer(); }
};
