// Cars that are downloaded. All of them still ship with the game, so that they come from there, a frame later.
#pragma once

#include "engine/core/object.h"

namespace AssetBundleDownloadManager
{

bool IsCarDownloaded(const std::string& carName);
void LoadCarAsset(const std::string& carName, std::function<void(Object& prefab)> OnCarAssetLoaded,
                  std::function<void()> OnLoadFailed = {});

}
