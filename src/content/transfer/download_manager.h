// Downloads single files into the cache, by their paths below the server's address.
//
//     auto process = DownloadManager::Instance().Download("ts_suv_002");
//     process->OnCompleted.Add(nullptr, [](const std::string& file) { ... });
//     process->OnFailed.Add(nullptr, [](const std::string& reason) { ... }); // the name of a DownloadErrorResult
//     process->Send();
#pragma once

#include "content/transfer/download_process.h"
#include "engine/core/runtime.h"

class DownloadManager : public System
{
public:
    static DownloadManager& Instance();

    // Those that are asked for while others are on their way make a batch. It ends when each of them has.
    Event<> OnInitialized;
    Event<const std::string&> OnDownloadStarted;         // the first path of a batch
    Event<const std::string&> OnDownloadsCompleted;      // how it went
    Event<const std::string&, float> OnDownloadProgress; // of a file; of the whole batch, 0..1

    // Reads the settings and opens the cache. False where there are no settings: then nothing can be downloaded.
    bool Initialize();
    bool IsInitialized() const { return config; }

    void SetRemoteBaseUrl(const std::string& url);
    void SetRelativeDownloadPath(const std::string& path);
    void SetClientPath(const std::string& path);

    // To be sent by the caller. A file that is on its way already has the same process for all. Or a file that ships with the
    // game, which is there at once. None before the manager is initialised.
    std::shared_ptr<DownloadProcess> Download(const std::string& relativeFilePath, bool loadFromClient = false,
                                              const ExpectedFile& expected = {});
    float GetActiveDownloadProgress() const;

    // In bytes; below 1 where it can't be learned.
    void GetContentSize(const std::string& relativeFilePath, std::function<void(int64_t)> done) const;
    bool IsFileDownloaded(const std::string& path) const; // from this address or an older one
    bool IsFileFromHere(const std::string& path) const;
    void DeleteFile(const std::string& path) const;
    void ClearAllCache();

    void StopDownloads();

private:
    std::string Address(const std::string& path) const;
    std::shared_ptr<DownloadProcess> NewProcess(const std::string& path, bool loadFromClient,
                                                const ExpectedFile& expected) const;
    void Follow(DownloadProcess& process);
    void EndBatch();

    Ref<DownloadConfig> config;
    std::map<std::string, std::shared_ptr<DownloadProcess>> activeDownloadProcessess; // of the batch, by their paths
    bool isDownloadInProgress = false;
};
