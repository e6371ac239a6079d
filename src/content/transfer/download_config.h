// Where files from outside are found, and how patient their transfer is.
#pragma once

#include "engine/core/assets.h"

// By its number in authored data.
enum class RequestProviderType { STUBHTTP, WEBREQUEST };

class DownloadConfig : public DataAsset
{
    SCENE_CLASS(DownloadConfig)

public:
    static constexpr std::string_view ResourcePath = "Configs/DownloadConfig";
    static const DownloadConfig& Own(); // of the game; the usual values where it has none

    bool useLocalHostUrl = false;
    RequestProviderType requestProvider = RequestProviderType::STUBHTTP; // only WEBREQUEST moves data
    std::string remoteBaseURL, localHostBaseURL;
    std::string clientPath; // files that ship with the game
    std::string relativeDownloadPath;
    bool isResumable = true;
    int progressCheckInterval = 15; // seconds without a single byte
    int requestTimeout = 60;        // seconds for one attempt
    int retryCount = 3;
    std::string CacheFolderName = "KRV";
    bool isLogOn = false;

    std::string GetDownloadURL(bool isFileLocal) const;
    bool IsResumable() const { return requestProvider == RequestProviderType::STUBHTTP && isResumable; }
};

// "a/b" and "c" are "a/b/c"; a second part that begins with "/" stands alone.
std::string JoinPaths(const std::string& first, const std::string& second);
