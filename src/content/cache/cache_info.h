// What is known of one file from outside: how far it has come, and where it lies.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

struct CacheInfo
{
    std::string Uri;
    std::string filePath; // below the cache's folder
    int64_t ProcessedBytes = 0;
    int64_t DownloadLength = -1; // as the server announced it; below 1: not known
    bool fileDownloaded = false; // to its end

    std::filesystem::path GetPath() const;
    bool IsExist() const;
    bool FileDownloaded() const { return fileDownloaded && IsExist(); }
    void Delete(); // the file; its record begins anew
    void Reset();
};
