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

bool HasEntity(const std::string& uri);
std::shared_ptr<CacheInfo> GetCacheInfo(const std::string& uri); // or none
// The record of the address, made where there is none. None for a path that would lead out of the folder.
std::shared_ptr<CacheInfo> Store(const std::string& uri, const std::string& filePath);
// A record that was taken out, back in its place.
void Store(std::shared_ptr<CacheInfo> info);
void DeleteCacheFile(const std::string& uri, bool removeFromLibrary);

void ClearCache();
void SaveCacheInfo();

}
