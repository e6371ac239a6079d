#include "content/cache/cache_manager.h"

#include "content/cache/cache_index.h"
#include "engine/core/log.h"
#include "engine/core/runtime.h"
#include "engine/core/workers.h"
#include "engine/storage/files.h"

#include <map>
#include <set>

namespace fs = std::filesystem;

namespace
{

constexpr std::string_view Tag = "CACHE_MANAGER:- ";

struct CacheLibrary : System
{
    fs::path folder;
    std::map<std::string, std::shared_ptr<CacheInfo>> records; // by their paths
    bool isSaving = false, isSaveWanted = false;
};
ENGINE_SYSTEM(CacheLibrary, 0)

CacheLibrary& Library() { return Runtime::Get().GetSystem<CacheLibrary>(); }

// Beside the folder, not in it.
fs::path CacheInfoPath() { return files::DataFolder() / "KRVCacheInfo"; }

void LoadCacheInfo()
{
    const auto index = files::Read(CacheInfoPath());
    for (const CacheInfo& info : ReadCacheIndex(index.value_or("")))
        if (files::Inside(CacheManager::CacheFolder(), info.filePath) && info.FileDownloaded())
            Library().records[info.filePath] = std::make_shared<CacheInfo>(info);
}

void RemoveStrangers()
{
    std::set<fs::path> known;
    for (const auto& [path, info] : Library().records) known.insert(info->GetPath().lexically_normal());
    std::error_code error;
    std::vector<fs::path> strangers;
    for (const auto& entry : fs::recursive_directory_iterator(CacheManager::CacheFolder(), error))
        if (!entry.is_directory(error) && !known.contains(entry.path())) strangers.push_back(entry.path());
    for (const fs::path& file : strangers) fs::remove(file, error);
}

}

// ---- A record

fs::path CacheInfo::GetPath() const { return files::Inside(CacheManager::CacheFolder(), filePath).value(); }

bool CacheInfo::IsExist() const
{
    std::error_code error;
    return fs::is_regular_file(GetPath(), error);
}

void CacheInfo::Delete()
{
    std::error_code error;
    fs::remove(GetPath(), error);
    Reset();
}

void CacheInfo::Reset()
{
    ProcessedBytes = 0;
    DownloadLength = -1;
    fileDownloaded = false;
}

// ---- All records

void CacheManager::Setup(const std::string& folderName)
{
    CacheLibrary& library = Library();
    if (!library.folder.empty()) return;
    library.folder = files::Inside(files::DataFolder(), folderName).value_or(files::DataFolder() / "KRV");
    LoadCacheInfo();
    RemoveStrangers();
}

const fs::path& CacheManager::CacheFolder() { return Library().folder; }

std::shared_ptr<CacheInfo> CacheManager::GetCacheInfo(const std::string& filePath)
{
    const auto found = Library().records.find(filePath);
    return found == Library().records.end() ? nullptr : found->second;
}

void CacheManager::Store(std::shared_ptr<CacheInfo> info)
{
    log::Info("{}Adding to cache {}", Tag, info->Uri);
    Library().records[info->filePath] = std::move(info);
}

void CacheManager::DeleteCacheFile(const std::string& filePath)
{
    if (const auto info = GetCacheInfo(filePath)) info->Delete();
    Library().records.erase(filePath);
}

void CacheManager::ClearCache()
{
    // The index goes first: files without one are removed at the next start, should the game die now.
    std::error_code error;
    fs::remove(CacheInfoPath(), error);
    Library().records.clear();
    if (!CacheFolder().empty()) RemoveStrangers();
}

void CacheManager::SaveCacheInfo()
{
    CacheLibrary& library = Library();
    library.isSaveWanted = library.isSaving;
    if (library.isSaving || library.folder.empty()) return;
    library.isSaving = true;
    std::vector<CacheInfo> records;
    for (const auto& [path, info] : library.records)
        if (info->fileDownloaded) records.push_back(*info);
    RunInBackground([file = CacheInfoPath(), index = WriteCacheIndex(records)] { return files::Write(file, index); },
                    [](bool) {
                        Library().isSaving = false;
                        if (Library().isSaveWanted) SaveCacheInfo();
                    });
}
