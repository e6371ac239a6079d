// The cache's index as it stands in its file.
#pragma once

#include "content/cache/cache_info.h"

#include <string_view>
#include <vector>

std::string WriteCacheIndex(const std::vector<CacheInfo>& records);
// Of a damaged one, what stands before the damage.
std::vector<CacheInfo> ReadCacheIndex(std::string_view bytes);
