#include "content/transfer/download_config.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(DownloadConfig, useLocalHostUrl, requestProvider, remoteBaseURL, localHostBaseURL, clientPath,
             relativeDownloadPath, isResumable, progressCheckInterval, requestTimeout, retryCount, CacheFolderName,
             isLogOn)

const DownloadConfig& DownloadConfig::Own()
{
    static const DownloadConfig usual;
    const auto* own = resources::Load<DownloadConfig>(ResourcePath);
    return own ? *own : usual;
}

std::string DownloadConfig::GetDownloadURL(bool isFileLocal) const
{
    return JoinPaths(isFileLocal       ? clientPath
                     : useLocalHostUrl ? localHostBaseURL
                                       : remoteBaseURL,
                     relativeDownloadPath);
}

std::string JoinPaths(const std::string& first, const std::string& second)
{
    if (second.empty()) return first;
    if (first.empty() || second.starts_with('/')) return second;
    return first + (first.ends_with('/') ? "" : "/") + second;
}
