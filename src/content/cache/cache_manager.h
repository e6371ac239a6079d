// The files that were downloaded, and the index that still knows them after a restart. Main thread only.
#pragma once

#include "content/cache/cache_info.h"

#include <memory>

namespace CacheManager
{

// Opens the folder of this name below the data folder. Until then there are no records. What a killed game has left half done is
// removed.
void Setup(const std::string& folderName);
const std::filesystem::path& CacheFolder();

// What is known of the file of this path, from whichever address it came; or none.
std::shared_ptr<CacheInfo> GetCacheInfo(const std::string& filePath);
// A file that is here to its end, in place of what was known of its path.
void Store(std::shared_ptr<CacheInfo> info);
void DeleteCacheFile(const std::string& filePath);

void ClearCache();
void SaveCacheInfo();

}
