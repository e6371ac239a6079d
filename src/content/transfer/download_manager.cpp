#include "content/transfer/download_manager.h"

#include "content/cache/cache_manager.h"
#include "engine/core/log.h"

ENGINE_SYSTEM(DownloadManager, 0)

DownloadManager& DownloadManager::Instance() { return Runtime::Get().GetSystem<DownloadManager>(); }

bool DownloadManager::Initialize()
{
    config = resources::Load<DownloadConfig>(DownloadConfig::ResourcePath);
    if (!config) return false;
    CacheManager::Setup(config->CacheFolderName);
    OnInitialized();
    return true;
}

void DownloadManager::SetRemoteBaseUrl(const std::string& url)
{
    if (config) config->remoteBaseURL = url;
}
void DownloadManager::SetRelativeDownloadPath(const std::string& path)
{
    if (config) config->relativeDownloadPath = path;
}
void DownloadManager::SetClientPath(const std::string& path)
{
    if (config) config->clientPath = path;
}

// ---- A batch

std::shared_ptr<DownloadProcess> DownloadManager::NewProcess(const std::string& path, bool loadFromClient,
                                                             const ExpectedFile& expected) const
{
    if (config->IsResumable())
        return std::make_shared<ResumableDownloadProcess>(path, *config, loadFromClient, expected);
    return std::make_shared<DownloadProcess>(path, *config, loadFromClient, expected);
}

std::shared_ptr<DownloadProcess> DownloadManager::Download(const std::string& relativeFilePath, bool loadFromClient,
                                                           const ExpectedFile& expected)
{
    if (!IsInitialized())
    {
        log::Error("Download Manager not initialized");
        return nullptr;
    }
    auto& process = activeDownloadProcessess[relativeFilePath];
    if (process && (process->IsReady() || process->IsInProgress())) return process;
    process = NewProcess(relativeFilePath, loadFromClient, expected);
    Follow(*process);
    return process;
}

void DownloadManager::Follow(DownloadProcess& process)
{
    const std::string& path = process.RelativeFilePath;
    process.OnStarted.Add(nullptr, [this, path] {
        if (!std::exchange(isDownloadInProgress, true)) OnDownloadStarted(path);
    });
    process.OnProgress.Add(
        nullptr, [this](const std::string& file, float) { OnDownloadProgress(file, GetActiveDownloadProgress()); });
    process.OnCompleted.Add(nullptr, [this](const std::string&) { EndBatch(); });
    process.OnFailed.Add(nullptr, [this](const std::string&) { EndBatch(); });
}

void DownloadManager::EndBatch()
{
    const auto hasEnded = [](const auto& entry) { return entry.second->IsCompleted() || entry.second->IsFailed(); };
    if (!std::ranges::all_of(activeDownloadProcessess, hasEnded)) return;
    const auto batch = std::exchange(activeDownloadProcessess, {});
    isDownloadInProgress = false;
    const auto failed = std::ranges::count_if(batch, [](const auto& entry) { return entry.second->IsFailed(); });
    const auto done = std::ssize(batch) - failed;
    OnDownloadsCompleted(failed ? fmt::format("{} downloads DONE {} FAILED", done, failed)
                                : fmt::format("ALL {} downloads DONE!!", done));
}

float DownloadManager::GetActiveDownloadProgress() const
{
    float sum = 0;
    for (const auto& [path, process] : activeDownloadProcessess) sum += process->Progress();
    return activeDownloadProcessess.empty() ? 0 : sum / static_cast<float>(activeDownloadProcessess.size());
}

void DownloadManager::StopDownloads()
{
    for (const auto& [path, process] : activeDownloadProcessess) process->Stop();
}

// ---- Single files

std::string DownloadManager::Address(const std::string& path) const
{
    return config->GetDownloadURL(false) + "/" + path;
}

void DownloadManager::GetContentSize(const std::string& relativeFilePath, std::function<void(int64_t)> done) const
{
    config ? NewProcess(relativeFilePath, false, {})->GetDownloadLength(std::move(done)) : done(0);
}

bool DownloadManager::IsFileDownloaded(const std::string& path) const
{
    const auto info = config ? CacheManager::GetCacheInfo(path) : nullptr;
    return info && info->FileDownloaded();
}

bool DownloadManager::IsFileFromHere(const std::string& path) const
{
    return IsFileDownloaded(path) && CacheManager::GetCacheInfo(path)->Uri == Address(path);
}

void DownloadManager::DeleteFile(const std::string& path) const
{
    if (config) CacheManager::DeleteCacheFile(path);
}

void DownloadManager::ClearAllCache()
{
    StopDownloads();
    CacheManager::ClearCache();
}
